#pragma once
#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "core/platform/build_version.h"
#include "engine/reflect/type.h"

// Tells the makers of the game that something is wrong: with the remote values, for example.
struct RemoteAlertMessage {
  std::string applicationName = "Penguin", platform = "Linux", applicationVersion = kBuildVersion;
  std::string message, additionalInfo;
  REFLECT(RemoteAlertMessage, applicationName, platform, applicationVersion, message, additionalInfo)
  static RemoteAlertMessage FromException(const std::exception& exception);
};

// A ring of alerts in the preferences: <root>_count, <root>_head, <root>_tail, <root>_element_0 and so on.
class RemoteAlertsPersistentQueue {
 public:
  explicit RemoteAlertsPersistentQueue(std::string prefsKey, int capacity = 100);

  struct SavedState {
    int Count = 0, ExistingElementsCount = 0;
    bool HasSavedData() const { return Count > 0 || ExistingElementsCount > 0; }
    bool HasMessages() const { return Count > 0 && ExistingElementsCount > 0; }
    bool IsConsistent() const { return Count == ExistingElementsCount; }
  };
  SavedState GetSavedState() const;
  int Count() const;

  bool TryEnqueue(const RemoteAlertMessage& message);  // false when it is full
  std::optional<RemoteAlertMessage> TryPeek() const;
  std::optional<RemoteAlertMessage> TryDequeue();
  void ReplaceHeadValue(const RemoteAlertMessage& message);

  std::vector<RemoteAlertMessage> LoadValues() const;  // those that can be read
  void SaveValues(const std::vector<RemoteAlertMessage>& messages);
  void ClearSavedData(bool clearLegacyRootKey = false);

 private:
  std::string ElementKey(int index) const;
  int Index(const char* end) const;
  void SetState(int count, int head, int tail);
  std::optional<RemoteAlertMessage> Read(int index) const;

  std::string prefsKey_;
  int capacity_;
};

// The alerts on their way, the oldest first. Each change reaches the disk at once.
class RemoteAlertsQueue {
 public:
  using Message = std::shared_ptr<RemoteAlertMessage>;
  RemoteAlertsQueue(const std::string& persistentQueueKey, int capacity, bool usePersistentQueue);

  std::size_t Count() const { return messages_.size(); }
  void LoadSavedMessages();  // those of the last run
  bool TryEnqueue(const RemoteAlertMessage& message);
  Message Head() const { return messages_.empty() ? nullptr : messages_.front(); }
  // Both mend what is stored when another alert is the head by now.
  bool TryDequeueHead(const Message& expectedHead);
  void TryApplyHeadChanges(const Message& head);
  void Clear();

 private:
  void SaveFullQueue();
  std::deque<Message> messages_;
  std::optional<RemoteAlertsPersistentQueue> persistent_;
  std::size_t capacity_;
};
