/*
 * Declares the shared chest popup and its two forms. The base owns the button, the shine and the
 * way to the roulette, while a subclass supplies the action of a click and the key of the shine.
 * Construct has to run before Show or a click, as they may use what it stores.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "core/keys/particle_system_keys.h"
#include "ui/widgets/looping_effect.h"

class CustomAdvertisingManager;
struct InGameAbTestData;

// A chest that leads to the roulette, most often for a video.
class ChestPopup : public GUIPopup {
 public:
  REFLECT(ChestPopup, watchButton, effectParentTransform)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  virtual void OnWatchButtonClicked() = 0;
  // Asked for in Show and not in a constructor, so the call reaches the subclass.
  virtual const char* IdleEffect() const = 0;
  // The placement goes to the ad service; the reason travels on to the roulette screen if the
  // video is watched.
  void WatchVideo(const std::string& placement, const std::string& rouletteReason);
  void OpenRoulette(const std::string& reason);
  const InGameAbTestData* inGameAbTestData_ = nullptr;

 private:
  Ref<Button> watchButton;
  Ref<Node> effectParentTransform;
  LoopingEffect shineEffect_;
  // Private, so subclasses play videos through WatchVideo and get its input lock with them.
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};

// The one picked up in a match. New players need no video.
class GameChestPopup : public ChestPopup {
 public:
  REFLECT(GameChestPopup, videoGlyph, closeButtonAppearDelay)
  using ChestPopup::Show;
  void Show(const ShowRequest& request) override;
  void CloseButton_OnClick() override;

 protected:
  void OnWatchButtonClicked() override;
  const char* IdleEffect() const override { return ParticleSystemKeys::GAME_CHEST_POPUP_SHINE_IDLE; }

 private:
  Ref<Node> videoGlyph;
  // Counted from Show.
  float closeButtonAppearDelay = 2;
  // Worked out in Show and read again by the click, so the video glyph and the action agree even
  // if the match count changes in between.
  bool isFreeChest_ = false;
};

// Another one, offered after the menu's free chest.
class SecondChestPopup : public ChestPopup {
 public:
  REFLECT(SecondChestPopup)

 protected:
  // There is no free case here: the match count is not looked at.
  void OnWatchButtonClicked() override { WatchVideo("SecondChestMenu", "watch_ads"); }
  const char* IdleEffect() const override { return ParticleSystemKeys::POPUP_SECOND_CHEST_SHINE; }
};
