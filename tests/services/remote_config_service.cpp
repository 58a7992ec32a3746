#include "services/analytics/remote_config_service.h"

#include <fstream>
#include <regex>

#include "engine/assets/asset.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "services/analytics/remote_config_settings.h"

namespace {
struct Tuned {
  int level = -1;
  float pause = -1;
  bool on = false;
  std::vector<int> steps;
  std::string plain = "own";
  REFLECT(Tuned, (level, .remote = "level"), (pause, .remote = "pause"), (on, .remote = "on"),
          (steps, .remote = "steps"), (plain, .remote = "unknown"))
};
class TunedComponent : public Component {
 public:
  REFLECT(TunedComponent, (level, .remote = "level"))
  int level = -1;
};

TEST(RemoteConfigService, BoundObjectsFollowTheValues) {
  auto settings = std::make_shared<RemoteConfigSettings>();
  settings->intValues = {{"level", 3}};
  settings->floatValues = {{"pause", 0.5f}};
  settings->boolValues = {{"on", true}};
  settings->stringValues = {{"steps", "[1, 2]"}};
  Asset<RemoteConfigSettings>::Provide("settings/RemoteConfigSettings.json", settings);
  RemoteConfigService service;
  Services services;
  World world(services);
  Node& node = world.Root().AddChild("node");
  auto& component = node.Add<TunedComponent>();

  Tuned tuned;
  service.Bind(tuned, component);
  EXPECT_EQ(std::tuple(tuned.level, tuned.pause, tuned.on, tuned.plain), std::tuple(3, 0.5f, true, "own"));
  EXPECT_EQ(tuned.steps, (std::vector{1, 2}));
  EXPECT_EQ(component.level, 3);

  tuned.level = 100;
  service.Bind(tuned);  // again: not written again
  EXPECT_EQ(tuned.level, 100);

  node.Destroy();
  world.Step();
  service.UpdateValues({{"level", "7"}, {"pause", "1,25"}, {"on", "False"}, {"steps", "nonsense"}, {"unknown", "x"}});
  EXPECT_EQ(std::tuple(tuned.level, tuned.pause, tuned.on, tuned.plain), std::tuple(7, 1.25f, false, "own"));
  EXPECT_EQ(tuned.steps, (std::vector{1, 2}));  // a bad value changes nothing

  service.UpdateValues({{"level", "8"}});
  EXPECT_EQ(std::tuple(tuned.level, tuned.pause), std::tuple(8, 0.5f));  // what isn't sent any more: the default
  service.Unbind(&tuned);
  service.UpdateValues({});
  EXPECT_EQ(tuned.level, 8);
}

// A key without a default never reaches the game, and one that nothing reads is a slip.
TEST(RemoteConfigService, TheDefaultsNameExactlyTheKeysOfTheCode) {
  std::set<std::string> declared, given;
  const std::regex mark(R"re(\.remote = ("(\w+)")?)re");
  for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
    if (!file.is_regular_file() || file.path().string().find("src/engine/") != std::string::npos) continue;
    std::ifstream stream(file.path());
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    for (std::sregex_iterator found(text.begin(), text.end(), mark), end; found != end; ++found) {
      EXPECT_TRUE((*found)[1].matched) << file.path() << ": write the key itself, so that this check finds it";
      declared.insert((*found)[2]);
    }
  }
  const Asset<RemoteConfigSettings> settings("settings/RemoteConfigSettings.json");
  const auto add = [&](const auto& table) {
    for (const auto& [key, value] : table) EXPECT_TRUE(given.insert(key).second) << key << " has two defaults";
  };
  add(settings->stringValues);
  add(settings->intValues);
  add(settings->floatValues);
  add(settings->boolValues);
  EXPECT_GE(declared.size(), 5u);
  EXPECT_EQ(given, declared) << "See assets/settings/RemoteConfigSettings.json";
}
}  // namespace
