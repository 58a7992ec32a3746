/*
 * Plays a story scene by scene on several animation layers, with sounds and effects set off by
 * events in their clips. Show starts the first scene; Tick waits until the playing layers have
 * ended and moves on. When no scene is left, it marks the story as watched and hides the popup.
 * Hide clears the record that made this story available, whether it was watched or closed.
 */
#include "ui/story/history_popup.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/game_manager.h"

template struct Registered<HistoryPopup>;

namespace {
const char* EffectOf(FxType type) {
  switch (type) {
    case FxType::Heart:
      return "FxStoryHeart";
    case FxType::Shine:
      return "FXStoryShine";
    case FxType::ResultHearts:
      return "FxResultHistoryPopupHearts";
  }
  return "";
}
}  // namespace

void HistoryPopup::OnEnable() {
  GUIPopup::OnEnable();
  for (const auto& layer : layers)
    Listen(layer->Player().event, [this](const Clip&, const std::string& name) { Layer_OnEvent(name); });
}
void HistoryPopup::Layer_OnEvent(const std::string& name) {
  const auto fx = fxEvents.find(name);
  // A name that isn't listed as an effect is taken as the key of a sound, so one clip can carry
  // both.
  if (fx == fxEvents.end()) return AudioManager::Instance()->PlayAudioWithKey(name);
  ParticleSystemManager::Instance()->PlaySystemOnce(EffectOf(fx->second.type), fx->second.effectParentTransform.Get());
}

void HistoryPopup::Show(const ShowRequest& request) {
  GameManager::Instance()->SendNarrativeEvent(NameOf(historyType), "start");
  GUIPopup::Show(request);
  AudioManager::Instance()->LowerBackgroundMusicVolumeAndMuteSounds(*this);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::History::AMBIENT);
  isStarted_ = true;
  PlayNextScene();
}
void HistoryPopup::Hide(const HideRequest& request) {
  // Lets one call through for each Show, so that a repeated Hide doesn't send "close" again.
  if (!std::exchange(isStarted_, false)) return;
  GUIPopup::Hide(request);
  AudioManager::Instance()->StopAudioWithKey(AudioKeys::History::AMBIENT);
  const auto record = StatisticsManager::Instance();
  (historyType == HistoryType::ResultHistory ? record->IsResultHistoryAvailable : record->IsHistoryAvailable) = false;
  // Tick has already sent "watch" for a story seen to its end.
  if (!isWatched_) GameManager::Instance()->SendNarrativeEvent(NameOf(historyType), "close");
}

void HistoryPopup::PlayNextScene() {
  playing_.clear();
  // Skips scenes that no layer can play. If b of a, b, c has no clip, the call after a passes over
  // b and starts c. If playing_ is still empty afterwards, the story is over.
  while (playing_.empty() && nextScene_ < scenes.size()) {
    const std::string& scene = scenes[nextScene_++];
    for (const auto& layer : layers) {
      layer->isShown = layer->Play(scene, false);
      if (layer->isShown) playing_.push_back(layer);
    }
    if (std::ranges::find(scenesWithoutBackgroundEffect, scene) != scenesWithoutBackgroundEffect.end())
      backgroundEffect_.Stop();
    else if (!backgroundEffectName.empty())
      backgroundEffect_.Play(backgroundEffectName, *backgroundEffectParentTransform);
  }
}
void HistoryPopup::Tick(float) {
  const auto isOver = [](const Ref<SkeletonAnimation>& layer) { return layer->Player().IsComplete(); };
  // all_of is true for an empty list, so a story without a playable scene ends on the next tick
  // instead of staying open.
  if (!isStarted_ || !std::ranges::all_of(playing_, isOver)) return;
  PlayNextScene();
  if (!playing_.empty()) return;
  isWatched_ = true;
  GameManager::Instance()->SendNarrativeEvent(NameOf(historyType), "watch");
  Hide();
}
