/*
 * Shows the name window and waits for its outcome. Ask opens it and watches isOver_ until a
 * handler set up in OnEnable raises it. Save also fills answer_, while closing and Escape leave it
 * empty, which the caller takes as a refusal.
 */
#include "meta/auth/player_name_window.h"

#include "core/util/strings.h"
#include "engine/platform/input.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "engine/ui/markup.h"

template struct Registered<PlayerNameWindow>;

Task<std::string> PlayerNameWindow::Ask() {
  struct OpenWindow {  // it goes with whoever asks
    Ref<PlayerNameWindow> window;
    ~OpenWindow() {
      if (window) window->GetNode().Destroy();
    }
  } const open{World::Current().Instantiate(*Asset<Template>("templates/ui/player-name.json")).Get<PlayerNameWindow>()};
  // The window may also be destroyed by others meanwhile; the wait then ends too, and the answer
  // is empty.
  co_await Until([&] { return !open.window || open.window->isOver_; });
  co_return open.window ? open.window->answer_ : "";
}

void PlayerNameWindow::OnEnable() {
  saveButton->SetInteractable(false);
  // Blanks at the ends don't help to reach shortest, because Name cuts them before the count.
  Listen(field->changed,
         [this] { saveButton->SetInteractable(LettersOf(Name()).size() >= static_cast<std::size_t>(shortest)); });
  Listen(field->submitted, &PlayerNameWindow::Save);
  Listen(saveButton->clicked, &PlayerNameWindow::Save);
  Listen(closeButton->clicked, [this] { isOver_ = true; });
  Listen(Input::key, [this](const KeyEvent& event) { isOver_ |= event.key == Key::Escape && event.down; });
  Pointer::SetFocus(Ref<PointerTarget>(field.Get()));
}

std::string PlayerNameWindow::Name() const { return Trimmed(field->Text()); }
void PlayerNameWindow::Save() {
  // Submitting the field leads here too, so the button's state is the length check for both ways.
  if (!saveButton->IsInteractable()) return;
  answer_ = Name();
  isOver_ = true;
}
