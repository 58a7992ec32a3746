/*
 * Declares what the privacy popups share with the rest of the game: two empty events told apart by
 * their type, a set of four strings that can be replaced together or one by one, and an interface
 * that hands out the set for a given popup.
 */
#pragma once
#include <stdexcept>
#include <string>

#include "engine/reflect/enum.h"
#include "engine/scene/event.h"

// Told through EventDispatcher by whoever manages the player's rights.
struct PrivacyPersonalDataDeletingDetected {};  // his data is being deleted: the game stops
struct PrivacyFirstGdprPopupReadyToShow {};

// The texts of the system's own two popups on privacy.
ENUM(SystemPopupType, None = 0, First = 1, Second = 2)
struct PopupContentTexts {
  std::string Header, Message, FirstButtonText, SecondButtonText;

  void UpdateAll(std::string header, std::string message, std::string firstButtonText, std::string secondButtonText) {
    *this = {std::move(header), std::move(message), std::move(firstButtonText), std::move(secondButtonText)};
  }
  PopupContentTexts& WithHeader(std::string text) { return With(Header, std::move(text)); }
  PopupContentTexts& WithMessage(std::string text) { return With(Message, std::move(text)); }
  PopupContentTexts& WithFirstButtonText(std::string text) { return With(FirstButtonText, std::move(text)); }
  PopupContentTexts& WithSecondButtonText(std::string text) { return With(SecondButtonText, std::move(text)); }

 private:
  // Returns the object itself, so calls chain: WithHeader("A").WithMessage("B") changes two
  // strings and leaves both button texts as they were.
  PopupContentTexts& With(std::string& field, std::string text) {
    field = std::move(text);
    return *this;
  }
};

class PrivacyPopupContentTexts {
 public:
  virtual ~PrivacyPopupContentTexts() = default;
  Event<> OnSystemPopupsContentTextsChanged;
  virtual const PopupContentTexts& FirstSystemPopupContentTexts() const = 0;
  virtual const PopupContentTexts& SecondSystemPopupContentTexts() const = 0;

  // The pointer leads to the object that the implementation returned by reference, so it is valid
  // just as long as that object is.
  const PopupContentTexts* OfType(SystemPopupType systemPopupType) const {  // null for None
    switch (systemPopupType) {
      case SystemPopupType::None:
        return nullptr;
      case SystemPopupType::First:
        return &FirstSystemPopupContentTexts();
      case SystemPopupType::Second:
        return &SecondSystemPopupContentTexts();
    }
    // Reached for a number outside the enum, such as 3 after a cast.
    throw std::out_of_range(fmt::format("systemPopupType {}", static_cast<int>(systemPopupType)));
  }
};
