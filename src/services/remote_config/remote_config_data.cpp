/*
 * Turns an answer of the server into the player's tests and values, and keeps that state in a JSON
 * file between starts. AbTestState::From sorts the raw texts into test slots and ordinary values;
 * the other state methods read or compare the result. RemoteConfigData begins with the defaults,
 * puts a readable stored state in their place, and writes only when the text differs from the one
 * last read or written.
 */
#include "services/remote_config/remote_config_data.h"

#include "core/util/strings.h"
#include "engine/log.h"
#include "engine/platform/files.h"
#include "engine/reflect/json.h"

namespace {
Files::Path File() { return Files::DataFolder() / "RemoteConfig/RemoteConfigData.json"; }
// Slot 0 has the bare name, the others add their number: ABTestName, ABTestName1, up to
// ABTestName5.
std::string KeyOf(const char* name, std::size_t slot) { return name + (slot ? std::to_string(slot) : ""); }
}  // namespace

AbTestState AbTestState::From(const RemoteValues& values, const RemoteValues& defaults) {
  AbTestState state;
  for (std::size_t slot = 0; slot < kSlots; ++slot) {
    const auto test = values.find(KeyOf("ABTestName", slot)), group = values.find(KeyOf("ABGroupName", slot));
    if (test != values.end()) state.data[slot] = {test->second, group == values.end() ? "" : group->second};
  }
  // A key without a default is dropped here, so it doesn't get into the stored state.
  for (const auto& [key, value] : values)
    if (!key.starts_with("ABTestName") && !key.starts_with("ABGroupName") && defaults.contains(key))
      state.configs.elements.push_back({key, value});
  return state;
}

std::string AbTestState::AbText() const {
  std::string text;
  for (const auto& [test, group] : data)
    if (test != AbTestData().abTestName) text += (text.empty() ? "" : "/") + test + ":" + group;
  return text;
}
RemoteValues AbTestState::Values() const {
  RemoteValues values;
  for (const auto& [key, value] : configs.elements) values.insert_or_assign(key, value);
  return values;
}

// Both states need kSlots entries, as the slots are indexed without a check. A slot that went from
// "Speed" to "None" gives Remove with the old test and group.
std::vector<AbTestState::CompareResult> AbTestState::CompareAbTest(const AbTestState& saved) const {
  std::vector<CompareResult> results;
  for (std::size_t slot = 0; slot < kSlots; ++slot) {
    const auto &now = data[slot], &before = saved.data[slot];
    if (now.abTestName == before.abTestName)
      results.push_back({CompareResultAction::Same, now.abTestName, now.abGroupName});
    else if (now.abTestName == AbTestData().abTestName)
      results.push_back({CompareResultAction::Remove, before.abTestName, before.abGroupName});
    else
      results.push_back({CompareResultAction::Add, now.abTestName, now.abGroupName});
  }
  return results;
}
std::string AbTestState::Problem() const {
  return data.size() == kSlots ? "" : fmt::format("{} tests in place of {}", data.size(), kSlots);
}

RemoteConfigData::RemoteConfigData(const RemoteValues& defaults) {
  for (const auto& [key, value] : defaults) {
    const auto lower = Lowered(value);
    saved_.configs.elements.push_back({key, lower == "true" || lower == "false" ? lower : value});
  }
  try {
    if (!std::filesystem::exists(File())) return;
    written_ = Files::Read(File());
    if (written_.empty()) return;
    JsonSource source{.file = File(), .strict = false};
    // Read into a separate state, so that a file with problems leaves the defaults in saved_ as
    // they are.
    auto stored = FromJson<AbTestState>(written_, source);
    source.ThrowProblems();
    saved_ = std::move(stored);
  } catch (const std::exception& e) {
    LogError("[RemoteConfigs]: the stored values can't be read, the defaults hold: {}", e.what());
    if (!written_.empty()) Files::SetAside(File());
  }
}

void RemoteConfigData::Save(AbTestState state) {
  saved_ = std::move(state);
  auto text = ToJson(saved_);
  if (text == written_) return;
  try {
    Files::WriteAtomically(File(), text);
    // Noted only after the write has worked, so that the next Save tries again after a failure,
    // even with the same state.
    written_ = std::move(text);
  } catch (const std::exception& e) {
    LogError("[RemoteConfigs]: the values hold until the end of the game only: {}", e.what());
  }
}
