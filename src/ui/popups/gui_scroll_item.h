#pragma once
#include "core/keys/particle_system_keys.h"
#include "debug/cheat_controller.h"
#include "economy/bats/bit_service.h"
#include "engine/ui/button.h"
#include "ui/widgets/looping_effect.h"

// One bat of the list, with what it is good for and a button to choose it. How a locked one is got is the affair of
// the subclasses; here its button does nothing.
class GUIScrollItem : public Component {
 public:
  REFLECT(GUIScrollItem, nameLabel, buttonLabel, currencyGlyph, itemImage, button, buttonBackground, buttonShadowImage,
          buttonLabelSelectedColor, lockedSign, boosterLabels, effectParentTransform)
  Event<BitType, bool> OnBitSelected;  // whether it was just bought

  BitType Type() const { return currentInfo_->type; }
  virtual bool IsAvailable() const;

  void InitScrollItem(const BitInfo& info);
  void UpdateLabels(bool isSelected);
  void PlaySelectionEffect() { selectionEffect_.Play(ParticleSystemKeys::POPUP_BACK_SHINE, *effectParentTransform); }
  void PlayIdleEffect() { idleEffect_.Play(ParticleSystemKeys::POPUP_BITS_CHOOSING_IDLE, *effectParentTransform); }
  void StopSelectionEffect() { selectionEffect_.Stop(); }

  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  virtual void StartBitGettingProcess() {}
  virtual void UpdateUniqueLabels(bool /*isElementsVisible*/) {}
  const BitInfo& CurrentInfo() const { return *currentInfo_; }

  IPurchasableBitService* purchasableBitService_ = nullptr;
  Ref<Label> buttonLabel;
  Ref<Button> button;

 private:
  static constexpr std::size_t MaxBoosterLabelsCount = 2;
  static constexpr auto BoosterLabelStringColor = "<color=#ceffff>";
  void ShowBonuses();

  Ref<Label> nameLabel;
  Ref<Node> currencyGlyph;
  Ref<Image> itemImage;
  Ref<Node> buttonBackground;
  Ref<Image> buttonShadowImage;  // lights up behind the chosen one
  Color buttonLabelSelectedColor;
  Ref<Node> lockedSign;
  std::vector<Ref<Label>> boosterLabels;
  Ref<Node> effectParentTransform;

  const BitInfo* currentInfo_ = nullptr;
  Color buttonShadowImageDefaultColor_;
  TextStyle buttonLabelStyle_;
  Ref<CheatController> cheats_;
  LoopingEffect selectionEffect_, idleEffect_;
};

// The bat that everybody has.
class GUIScrollDefaultItem : public GUIScrollItem {
 public:
  REFLECT(GUIScrollDefaultItem)
  bool IsAvailable() const override { return true; }
};

// A bat for gems.
class GUIScrollGemsItem : public GUIScrollItem {
 public:
  REFLECT(GUIScrollGemsItem, notificationAlert, priceBackground)

 protected:
  void StartBitGettingProcess() override;
  void UpdateUniqueLabels(bool isElementsVisible) override;

 private:
  Ref<Node> notificationAlert, priceBackground;
};
