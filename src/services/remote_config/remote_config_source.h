#pragma once
#include "engine/time/task.h"
#include "services/remote_config/remote_config_data.h"

// The server that tells remote values: {"key": "text", …}. Without an address there are none, at once.
class RemoteConfigSource {
 public:
  explicit RemoteConfigSource(std::string address) : address_(std::move(address)) {}
  bool HasAddress() const { return !address_.empty(); }
  // Nothing when they are the same as last time, or when the server gave no sound answer, which is logged.
  Task<std::optional<RemoteValues>> Fetch();

 private:
  std::string address_, etag_;
};
