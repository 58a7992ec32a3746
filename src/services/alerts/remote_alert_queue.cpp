/*
 * Keeps alerts in order, in memory and, if wanted, in the preferences as well, where they outlast
 * the session. The saved queue is a ring made of a count, a head, a tail and one key per element.
 * The queue in memory repeats its changes there one by one, and rewrites the whole ring when the
 * head isn't the one the caller expected. LoadSavedMessages fills the memory from the ring.
 */
#include "services/alerts/remote_alert_queue.h"

#include "core/prefs/custom_prefs.h"
#include "services/alerts/remote_alerts_logger.h"

RemoteAlertMessage RemoteAlertMessage::FromException(const std::exception& exception) {
  // Through the reference, typeid names the class actually thrown rather than std::exception; how
  // the name is spelt depends on the compiler.
  return {.message = exception.what(), .additionalInfo = typeid(exception).name()};
}

// ---- in the preferences ----
RemoteAlertsPersistentQueue::RemoteAlertsPersistentQueue(std::string prefsKey, int capacity)
    : prefsKey_(std::move(prefsKey)), capacity_(capacity) {
  if (capacity < 1) throw std::out_of_range("Persistent queue capacity must be greater than zero.");
}

int RemoteAlertsPersistentQueue::Count() const {
  // The stored number may be damaged or come from a larger capacity, so it is forced into the
  // range.
  return std::clamp(CustomPrefs::GetInt(prefsKey_ + "_count"), 0, capacity_);
}
int RemoteAlertsPersistentQueue::Index(const char* end) const {
  // In C++ a remainder keeps the sign of the dividend. With a capacity of 5, a stored -2 becomes
  // (-2 + 5) % 5 = 3 and a stored 7 becomes 2.
  return (CustomPrefs::GetInt(prefsKey_ + end) % capacity_ + capacity_) % capacity_;
}
std::string RemoteAlertsPersistentQueue::ElementKey(int index) const {
  // Callers may pass an index beyond the end: head 4 plus 2 is 6, which at a capacity of 5 means
  // element 1.
  return fmt::format("{}_element_{}", prefsKey_, index % capacity_);
}
void RemoteAlertsPersistentQueue::SetState(int count, int head, int tail) {
  CustomPrefs::SetInt(prefsKey_ + "_count", count);
  CustomPrefs::SetInt(prefsKey_ + "_head", head % capacity_);
  CustomPrefs::SetInt(prefsKey_ + "_tail", tail % capacity_, true);
}
RemoteAlertsPersistentQueue::SavedState RemoteAlertsPersistentQueue::GetSavedState() const {
  SavedState state{.Count = Count()};
  // Counts the keys that really exist among those the ring claims; fewer than Count means that
  // elements are missing.
  for (int i = 0; i < state.Count; ++i)
    if (CustomPrefs::HasKey(ElementKey(Index("_head") + i))) ++state.ExistingElementsCount;
  return state;
}

bool RemoteAlertsPersistentQueue::TryEnqueue(const RemoteAlertMessage& message) {
  const int count = Count(), tail = Index("_tail");
  if (count >= capacity_) return false;
  // The element is written before the state, so the count doesn't cover a slot that is still to be
  // filled.
  CustomPrefs::SetString(ElementKey(tail), ToJson(message));
  SetState(count + 1, Index("_head"), tail + 1);
  return true;
}
std::optional<RemoteAlertMessage> RemoteAlertsPersistentQueue::Read(int index) const {
  const auto text = CustomPrefs::GetString(ElementKey(index));
  if (text.find_first_not_of(" \t\r\n") == text.npos) return std::nullopt;
  JsonSource source{.file = ElementKey(index), .strict = false};
  const auto json = ParseJson(text, source);
  RemoteAlertMessage message;
  if (json.is_object()) ReadJson(json, &message, TypeOf<RemoteAlertMessage>(), source);
  // Damage is logged, but the message is still returned; only text that isn't a JSON object is
  // given up.
  for (const auto& problem : source.problems) RemoteAlertsLogger::LogWarning("A saved alert is damaged: " + problem);
  return json.is_object() ? std::optional(message) : std::nullopt;
}
std::optional<RemoteAlertMessage> RemoteAlertsPersistentQueue::TryPeek() const {
  return Count() > 0 ? Read(Index("_head")) : std::nullopt;
}
std::optional<RemoteAlertMessage> RemoteAlertsPersistentQueue::TryDequeue() {
  const int count = Count(), head = Index("_head");
  if (count == 0) return std::nullopt;
  // An unreadable element gives nullopt, yet its key is deleted and the head moves on, so it can't
  // block those behind it.
  auto message = Read(head);
  CustomPrefs::DeleteKey(ElementKey(head));
  count == 1 ? SetState(0, 0, 0) : SetState(count - 1, head + 1, Index("_tail"));
  return message;
}
void RemoteAlertsPersistentQueue::ReplaceHeadValue(const RemoteAlertMessage& message) {
  if (Count() > 0)
    CustomPrefs::SetString(ElementKey(Index("_head")), ToJson(message), true);
  else
    TryEnqueue(message);
}

std::vector<RemoteAlertMessage> RemoteAlertsPersistentQueue::LoadValues() const {
  std::vector<RemoteAlertMessage> messages;
  // Unreadable elements are left out, so the result can be shorter than Count.
  for (int i = 0; i < Count(); ++i)
    if (const auto message = Read(Index("_head") + i)) messages.push_back(*message);
  return messages;
}
void RemoteAlertsPersistentQueue::SaveValues(const std::vector<RemoteAlertMessage>& messages) {
  const int count = std::min(capacity_, static_cast<int>(messages.size()));
  // Goes over the whole ring, not just the new messages, so that no old element keeps its key.
  // Messages beyond the capacity are dropped from the end of the list.
  for (int i = 0; i < capacity_; ++i) {
    if (i < count)
      CustomPrefs::SetString(ElementKey(i), ToJson(messages[static_cast<std::size_t>(i)]));
    else if (CustomPrefs::HasKey(ElementKey(i)))
      CustomPrefs::DeleteKey(ElementKey(i));
  }
  // When the ring is full, the tail wraps to 0 and equals the head, just as in an empty one; the
  // count tells them apart.
  SetState(count, 0, count);
}
void RemoteAlertsPersistentQueue::ClearSavedData(bool clearLegacyRootKey) {
  // The ring itself doesn't use the bare key, as its own keys all carry a suffix.
  if (clearLegacyRootKey) CustomPrefs::DeleteKey(prefsKey_);
  SaveValues({});
}

// ---- in memory too ----
RemoteAlertsQueue::RemoteAlertsQueue(const std::string& persistentQueueKey, int capacity, bool usePersistentQueue)
    : capacity_(static_cast<std::size_t>(capacity)) {
  if (capacity < 1) throw std::out_of_range("Alert queue capacity must be greater than zero.");
  if (usePersistentQueue) persistent_.emplace(persistentQueueKey, capacity);
}

void RemoteAlertsQueue::LoadSavedMessages() {
  constexpr std::string_view kGameStartPrefix = "Sent this alert on game start!\n";
  messages_.clear();
  if (!persistent_) return;
  for (auto& message : persistent_->LoadValues()) {
    // An alert that waits through several starts gets the line once.
    if (message.additionalInfo.find(kGameStartPrefix) == std::string::npos)
      message.additionalInfo.insert(0, kGameStartPrefix);
    messages_.push_back(std::make_shared<RemoteAlertMessage>(std::move(message)));
  }
  // Writes the prefix into the saved copies and closes gaps left by unreadable elements, so that
  // both queues match again.
  if (persistent_->GetSavedState().HasSavedData()) SaveFullQueue();
  const auto state = persistent_->GetSavedState();
  RemoteAlertsLogger::Log(
      fmt::format("Restored {} queued alert(s). Persistent queue size: {}. Persistent existing elements: {}.", Count(),
                  state.Count, state.ExistingElementsCount));
}

bool RemoteAlertsQueue::TryEnqueue(const RemoteAlertMessage& message) {
  // The preferences are tried before memory changes; if they refuse, neither queue takes the
  // alert.
  if (Count() >= capacity_ || (persistent_ && !persistent_->TryEnqueue(message))) return false;
  messages_.push_back(std::make_shared<RemoteAlertMessage>(message));
  return true;
}
bool RemoteAlertsQueue::TryDequeueHead(const Message& expectedHead) {
  if (messages_.empty()) return false;
  // The same object is meant, not equal text. If another alert is at the head by now, nothing is
  // removed and the ring is rewritten from memory.
  if (Head() != expectedHead) {
    SaveFullQueue();
    return false;
  }
  messages_.pop_front();
  if (persistent_) persistent_->TryDequeue();
  return true;
}
void RemoteAlertsQueue::TryApplyHeadChanges(const Message& head) {
  if (!persistent_ || messages_.empty()) return;
  // The messages are shared, so a change to the head is already in memory and only the saved copy
  // is behind. One element is enough while it is still the head.
  Head() == head ? persistent_->ReplaceHeadValue(*head) : SaveFullQueue();
}
void RemoteAlertsQueue::SaveFullQueue() {
  if (!persistent_) return;
  std::vector<RemoteAlertMessage> all;
  for (const auto& message : messages_) all.push_back(*message);
  persistent_->SaveValues(all);
}
void RemoteAlertsQueue::Clear() {
  messages_.clear();
  if (persistent_) persistent_->ClearSavedData();
}
