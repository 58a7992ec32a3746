#pragma once
#include "core/gui/gui_popup.h"
#include "engine/animation/skeleton_animation.h"
#include "ui/widgets/looping_effect.h"

ENUM(HistoryType, BeginHistory = 0, ResultHistory = 1)
ENUM(FxType, Heart = 0, Shine = 1, ResultHearts = 2)

// A story in scenes: how it all began, and how it ends. All layers that have a scene's clip play it; the next one
// begins when the last of them has ended. It is told once, watched or closed.
class HistoryPopup : public GUIPopup {
 public:
  struct FxEventInfo {
    FxType type = FxType::Heart;
    Ref<Node> effectParentTransform;
    REFLECT(FxEventInfo, type, effectParentTransform)
  };
  REFLECT(HistoryPopup, historyType, layers, scenes, fxEvents, backgroundEffectName, backgroundEffectParentTransform,
          scenesWithoutBackgroundEffect)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void PlayNextScene();
  void Layer_OnEvent(const std::string& name);

  HistoryType historyType = HistoryType::BeginHistory;
  std::vector<Ref<SkeletonAnimation>> layers;
  std::vector<std::string> scenes;              // clips
  std::map<std::string, FxEventInfo> fxEvents;  // other events name sounds
  std::string backgroundEffectName;
  Ref<Node> backgroundEffectParentTransform;
  std::vector<std::string> scenesWithoutBackgroundEffect;

  std::vector<Ref<SkeletonAnimation>> playing_;
  std::size_t nextScene_ = 0;
  bool isStarted_ = false, isWatched_ = false;
  LoopingEffect backgroundEffect_;
};
