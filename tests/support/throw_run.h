/*
 * Lets a test create a running game as a plain object and play whole throws in it, stepping from
 * the kick until the leader board is shown.
 */
#pragma once
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "tests/support/whole_game.h"

// One run of the game; a test may have several, one after the other.
class ThrowRun : public WholeGame {
 public:
  using WholeGame::Kick;
  using WholeGame::Open;
  using WholeGame::StepFor;
  using WholeGame::StepUntil;

  // A whole throw, to its result.
  void Throw(float distance = 50) {
    Kick();
    ASSERT_TRUE(StepUntil([=] { return TheLevel().Distance() > distance; }, 60));
    // Finishing the penguin at the very place it has reached ends the flight without waiting for
    // it to end by itself.
    Penguin().SetCharacterPositionAndFinishHim(Penguin().GetNode().WorldPosition());
    // The revive is cancelled at each check, not once, because the condition runs before every
    // step until the result is shown.
    ASSERT_TRUE(StepUntil([this] {
      services_.Get<IReviveService>().ReviveCancel();
      return Is(LevelState::Finish) && IsShown(GUIScreenType::LeaderBoard);
    }));
  }
  static bool IsShown(GUIScreenType type) {
    const auto* screen = GUIScreenManager::Instance()->ScreenByType(type);
    return screen && screen->IsShown();
  }
  static Selectable* Button(std::string_view name) {  // a usable one
    for (auto* button : World::Current().Root().GetAllInChildren<Selectable>())
      if (button->GetNode().name == name && button->IsInteractable()) return button;
    return nullptr;
  }
  template <class T>
  T& Service() {
    return services_.Get<T>();
  }

 private:
  // testing::Test leaves TestBody pure virtual; this empty body is what allows a test to construct
  // a ThrowRun itself.
  void TestBody() override {}
};
