#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"

// Whoever writes a popup, a screen or a component includes the header of its base and nothing else:
// this file tests that when it compiles.
namespace {
class SmallestPopup : public GUIPopup {
 public:
  REFLECT(SmallestPopup)
  void OnEnable() override { GUIPopup::OnEnable(); }
};
class SmallestScreen : public GUIScreen {
 public:
  REFLECT(SmallestScreen)
  void OnEnable() override { GetNode().SetActive(true); }
};

TEST(SmallestPopup, NeedsItsBaseOnly) {
  EXPECT_TRUE(ComponentTypes().contains("SmallestPopup"));
  EXPECT_TRUE(ComponentTypes().contains("SmallestScreen"));
}
}  // namespace
template struct Registered<SmallestPopup>;
template struct Registered<SmallestScreen>;
