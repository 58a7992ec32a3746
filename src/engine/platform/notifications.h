#pragma once
#include <chrono>
#include <string>

struct Notification {
  std::string title, text;
  std::string icon;  // a picture of the assets; none: the desktop's own choice
};

// Messages that the desktop shows outside the window. They come while the program runs, minimised too, not
// after its end; a desktop that shows none swallows them.
namespace Notifications {
int Schedule(Notification notification, std::chrono::local_seconds date);  // at once when the date has passed
void Cancel(int id);                                                       // planned or shown
void CancelAll();
}  // namespace Notifications
