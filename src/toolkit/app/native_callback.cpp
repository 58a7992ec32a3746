/*
 * Lets native code hold a number in place of a pointer to a C++ object. ToIntPtr registers the
 * wrapper and so keeps it alive, Find turns the token back into it, and Release or a transient
 * find ends the registration. One mutex guards the map, the counter and the tokens.
 */
#include "toolkit/app/native_callback.h"

#include <bit>

#include "core/util/errors.h"
#include "engine/log.h"

namespace {
struct Registry {
  std::mutex mutex;
  std::map<void*, std::shared_ptr<CallbackWrapper>> wrappers;
  std::uintptr_t last = 0;  // a token is never used again
};
Registry& Registered() {
  static Registry& registry = *std::make_unique<Registry>().release();  // native code may call until the end
  return registry;
}
}  // namespace

void* CallbackWrapper::ToIntPtr() {
  auto& registry = Registered();
  const std::lock_guard lock(registry.mutex);
  if (!token_) {
    // Counted from 1, so null is never a token.
    token_ = std::bit_cast<void*>(++registry.last);
    registry.wrappers.emplace(token_, shared_from_this());
  }
  return token_;
}
void CallbackWrapper::Release() {
  std::shared_ptr<CallbackWrapper> self;  // goes after the lock
  auto& registry = Registered();
  const std::lock_guard lock(registry.mutex);
  // A wrapper without a token looks for null, finds nothing and stays as it is.
  if (auto released = registry.wrappers.extract(std::exchange(token_, nullptr))) self = std::move(released.mapped());
}
std::shared_ptr<CallbackWrapper> CallbackWrapper::Find(void* token, bool (*isWanted)(const CallbackWrapper&)) {
  // Declared before the lock, so a last reference dies after unlocking; a destructor that came
  // back here would otherwise wait for itself.
  std::shared_ptr<CallbackWrapper> found;
  auto& registry = Registered();
  const std::lock_guard lock(registry.mutex);
  const auto entry = registry.wrappers.find(token);
  if (entry == registry.wrappers.end()) return nullptr;
  found = entry->second;
  const bool isFitting = isWanted(*found);
  if (!isFitting || Has(found->options_, CallbackWrapperOptions::Transient)) {
    found->token_ = nullptr;
    registry.wrappers.erase(entry);
  }
  return isFitting ? found : nullptr;
}

void LogCallbackError(const std::exception_ptr& error) { LogError("a native callback failed: {}", MessageOf(error)); }
