#pragma once

// Plans reminders for when the player is away.
class LocalNotificationManager {
 public:
  void InitializeService() {}
};
