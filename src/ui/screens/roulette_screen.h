#pragma once
#include "core/gui/gui_screen.h"
#include "economy/record/vibration_manager.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/scene/template.h"
#include "ui/screens/gui_roulette_slot.h"

struct RouletteSlotInfo {
  std::string parentBone;  // of the wheel: it carries the slot
  RouletteSlotType type = RouletteSlotType::Common;
  REFLECT(RouletteSlotInfo, parentBone, type)
};

// The wheel spins once, pays and leaves. Which slot wins lies in the animation, whose events drive the screen.
class RouletteScreen : public GUIScreen {
 public:
  REFLECT(RouletteScreen, rouletteAnimation, animationName, timeOpen, slotsInfo, slotTemplate, slotsParent, wonLabel,
          switchSlotVibrationType, _hideDoTweenAnimations, _showDoTweenAnimation)
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void OnEnable() override;

 private:
  struct WinnerLook {
    std::string effect, sound, jackpotSound, won;  // the words stay as they are when empty
  };
  void AddFakeSlot();
  void CreateSlots();
  WinnerLook LookOf(const GUIRouletteSlot& winner) const;
  void RouletteAnimation_OnEvent(const std::string& event);
  void FadeLosers();
  Task<> PayAndLeave();

  Ref<SkeletonAnimation> rouletteAnimation;
  std::string animationName;
  float timeOpen = 1;  // seconds from the payment to the end, unless a tap is faster
  std::vector<RouletteSlotInfo> slotsInfo;
  Asset<Template> slotTemplate;
  Ref<Node> slotsParent;
  Ref<Label> wonLabel;
  HapticType switchSlotVibrationType = HapticType::Selection;
  std::vector<Ref<Tweener>> _hideDoTweenAnimations;
  Ref<Tweener> _showDoTweenAnimation;

  std::vector<Ref<GUIRouletteSlot>> cachedSlots_;
  Ref<GUIRouletteSlot> rewardSlot_;
  bool isTapped_ = false;  // since the prize is to be seen
};
