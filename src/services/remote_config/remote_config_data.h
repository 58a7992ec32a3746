#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/reflect/enum.h"
#include "engine/reflect/reflect.h"

using RemoteValues = std::map<std::string, std::string>;  // by key, as texts

// One running test and the group this player is in. "None" is no test.
struct AbTestData {
  std::string abTestName = "None", abGroupName = "Base";
  REFLECT(AbTestData, abTestName, abGroupName)
};

struct RemoteConfigTable {
  struct Element {
    std::string key, value;
    REFLECT(Element, key, value)
  };
  std::vector<Element> elements;
  REFLECT(RemoteConfigTable, elements)
};

ENUM(CompareResultAction, Add = 0, Remove = 1, Same = 2)

// What the server told at one time: the player's tests, and the values that went with them. Stored in
// exactly this form.
struct AbTestState {
  struct CompareResult {
    CompareResultAction action;
    std::string testName, groupName;
  };
  RemoteConfigTable configs;
  std::vector<AbTestData> data{kSlots};
  REFLECT(AbTestState, configs, data)
  static constexpr std::size_t kSlots = 6;

  static AbTestState From(const RemoteValues& values, const RemoteValues& defaults);
  std::string AbText() const;  // "Speed:B/Shop:A"; empty without a test
  RemoteValues Values() const;
  // Slot by slot. Another group of the same test is no change.
  std::vector<CompareResult> CompareAbTest(const AbTestState& saved) const;
  std::string Problem() const;
};

// Keeps the last state across starts.
class RemoteConfigData {
 public:
  explicit RemoteConfigData(const RemoteValues& defaults);  // reads the file; without a sound one: the defaults
  const AbTestState& Saved() const { return saved_; }
  void Save(AbTestState state);  // holds for this run even when it can't be written

 private:
  AbTestState saved_;
  std::string written_;
};
