#pragma once
#include <functional>
#include <stop_token>
#include <string>

#include "core/util/date_time.h"
#include "core/util/operation_result.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

// The id under which outside services know this player. Asks the platform a few times, then takes the
// device's own.
namespace ApplicationIdentity {
struct Options {
  TimeSpan Timeout = SpanOf(0.5);  // of one attempt; a negative one never ends
  std::stop_token Token;           // ends the attempts early; the device's id comes all the same
  TimeSpan RetryInterval = SpanOf(0.1);
  int RetryAttempts = 3;
};
Task<OperationResult<std::string>> RequestAsync(Options options = {});
Task<OperationResult<std::string>> RetrieveAsync(Options options);  // tells nobody
inline Event<OperationResult<std::string>> Completed;

bool IsValid(std::string id);  // more than zeros and dashes
void PrintVersion();

Task<std::string> AskPlatform();  // throws what went wrong
inline std::function<Task<std::string>()> platform = AskPlatform;
}  // namespace ApplicationIdentity
