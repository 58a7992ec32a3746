#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "services/consent/windows/gdpr_window_navigation.h"

struct UserConsentLanguage;

// What the script of a language asks of the windows.
struct ConsentScript {
  bool isHindi = false, isRightToLeft = false;
};
ConsentScript ScriptOf(const UserConsentLanguage& language);

// The base of the windows on consent. One appears when it is laid out, is closed once, and is gone then.
class ConsentWindow : public Component {
 public:
  REFLECT(ConsentWindow, canvasGroup, hindiFont)
  void Close();
  void CloseOnNextFrame();  // so that the key that closes it does nothing else
  void OnDisable() override { Close(); }

 protected:
  virtual void OnClosed() = 0;
  void Appear(Ref<Selectable> selected, bool canCancel);
  void TakeInput(Ref<Selectable> selected, bool canCancel);
  void GiveUpInput();
  bool IsClosed() const { return isClosed_; }

  // Hindi has a font of its own; those of the other languages stand in for what the drawn one lacks.
  void Write(Label& label, const std::string& text, const ConsentScript& script) const;
  static void Mirror(Label& text);  // to the other side of its row
  static void Mirror(Toggle& toggle);

 private:
  Task<> AppearLater(Ref<Selectable> selected, bool canCancel);
  Task<> CloseLater();
  Ref<CanvasGroup> canvasGroup;
  Asset<Font> hindiFont;
  bool isClosed_ = false, isClosing_ = false;
};
