/*
 * Declares the screen that ties lots, pager and merchant together. The lots and the merchant do
 * not know each other: the screen hears a lot's claim, trades through data_ and passes the lot's
 * animation id on.
 */
#pragma once
#include "core/gui/gui_screen.h"
#include "ui/exchange/exchange_character.h"
#include "ui/exchange/exchange_lot.h"
#include "ui/exchange/horizontal_pager.h"
#include "ui/screens/gui_screen_back_button.h"

// The merchant's stall, where coins become gems.
class ExchangeScreen : public GUIScreen, public IGUIScreenBackButton {
 public:
  REFLECT(ExchangeScreen, lotTemplate, lotsTransform, pager, exchangeCharacter, closeButton, tutorialButton,
          exchangerElements, elementsAppearance, iconSettingsList)
  void ApplyBackAction() override { Leave(GUIScreenType::Menu); }

  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void CreateLots();
  Task<> ShowLots(float firstLaunchDelay);
  const IconSettings& GetIconById(int id) const;
  void Exchange(ExchangeLot& lot);
  static void Leave(GUIScreenType next);

  Asset<Template> lotTemplate;
  Ref<Node> lotsTransform;
  Ref<HorizontalPager> pager;
  Ref<ExchangeCharacter> exchangeCharacter;
  Ref<Button> closeButton, tutorialButton;
  std::vector<Ref<Node>> exchangerElements;  // only of use with more deals than are seen at once
  PopIn elementsAppearance;
  // Looked up by the iconId of a deal; the first entry also serves ids that are not found.
  std::vector<IconSettings> iconSettingsList;

  // In the order of the data's deals, which is also the order in which they pop in.
  std::vector<Ref<ExchangeLot>> createdLots_;
  // Set in Construct, and needed by OnEnable, OnDisable and Show.
  ExchangeLotsData* data_ = nullptr;
};
