/*
 * Follows remote values from their arrival to the fields bound to them. The default settings are
 * provided as an asset before a service is built; Bind writes the current values into the marked
 * fields, and UpdateValues writes again on each change, falling back to the default for a key that
 * is missing or refused. Further tests cover fetching, the cache between starts, reporting of A/B
 * groups and the app's version. The last one compares the keys marked in the sources with the
 * defaults.
 */
#include "services/remote_config/remote_config_service.h"

#include <fstream>
#include <regex>

#include "engine/assets/asset.h"
#include "engine/platform/files.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "services/analytics/ab_group_event_sender.h"
#include "services/analytics/global_parameters_collector.h"
#include "services/analytics/local_data_services.h"
#include "tests/support/http_server.h"

namespace {
// The starting values differ from the defaults used below, so a field that was never written
// shows.
struct Tuned {
  int level = -1;
  float pause = -1;
  bool on = false;
  std::vector<int> steps;
  // Its key has no default, so neither binding nor a sent value may change the field.
  std::string plain = "own";
  REFLECT(Tuned, (level, .remote = "level"), (pause, .remote = "pause"), (on, .remote = "on"),
          (steps, .remote = "steps"), (plain, .remote = "unknown"))
};
// A component can die with its node while it is still bound, which the plain struct does not show.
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
  // Had the second Bind written again, level would be back at 3.
  service.Bind(tuned);  // again: not written again
  EXPECT_EQ(tuned.level, 100);

  // The component is gone after this step without an Unbind, and the update that follows must no
  // longer write to it.
  node.Destroy();
  world.Step();
  // A comma counts as the decimal point, and False is read whatever its case.
  service.UpdateValues({{"level", "7"}, {"pause", "1,25"}, {"on", "False"}, {"steps", "nonsense"}, {"unknown", "x"}});
  EXPECT_EQ(std::tuple(tuned.level, tuned.pause, tuned.on, tuned.plain), std::tuple(7, 1.25f, false, "own"));
  EXPECT_EQ(tuned.steps, (std::vector{1, 2}));  // a bad value changes nothing

  service.UpdateValues({{"level", "8"}});
  EXPECT_EQ(std::tuple(tuned.level, tuned.pause), std::tuple(8, 0.5f));  // what isn't sent any more: the default
  service.Unbind(&tuned);
  // Without the Unbind, the missing key would put level back to its default of 3.
  service.UpdateValues({});
  EXPECT_EQ(tuned.level, 8);
}

struct Limited {
  int level = 0, count = 0;
  float share = 0;
  std::string mode, name, wrong;
  std::vector<int> steps;
  // The list for mode mixes a text and a number, and wrong has a minimum although it is a string;
  // the refusals below depend on both.
  REFLECT(Limited, (level, .remote = "level", .min = 0, .max = 9), (count, .remote = "count"),
          (share, .remote = "share"), (mode, .remote = "mode", .oneOf = {"easy", 2}), (name, .remote = "name"),
          (steps, .remote = "steps"), (wrong, .remote = "wrong", .min = 0))
};
// Returns the same object it provides as the asset, so a test can still change the source address
// or the validation on it.
std::shared_ptr<RemoteConfigSettings> SettingsOfLimited() {
  auto settings = std::make_shared<RemoteConfigSettings>();
  settings->updateSettings = {{"recommended_version", "1.0"}, {"minimum_supported_version", "1.0"}};
  settings->intValues = {{"level", 3}, {"count", 1}};
  settings->floatValues = {{"share", 0.1f}};
  settings->stringValues = {{"mode", "easy"}, {"name", "bear"}, {"steps", "[1]"}, {"wrong", "own"}};
  Asset<RemoteConfigSettings>::Provide("settings/RemoteConfigSettings.json", settings);
  return settings;
}

TEST(RemoteConfigService, NumbersAreReadAsPeopleWriteThem) {
  SettingsOfLimited();
  RemoteConfigService service;
  Limited limited;
  service.Bind(limited);
  EXPECT_EQ(limited.share, 0.1f);
  // Leading zeros do not make a number octal, and a sign or spaces around it do no harm.
  for (const auto& [text, number] : std::map<std::string, int>{{"+7", 7}, {"007", 7}, {" 8 ", 8}, {"-2", -2}}) {
    service.UpdateValues({{"count", text}});
    EXPECT_EQ(limited.count, number) << text;
  }
  for (const auto& [text, number] :
       std::map<std::string, float>{{".5", 0.5f}, {"5.", 5}, {"+1,25", 1.25f}, {"1e2", 100}, {"1e39", 0.1f}}) {
    service.UpdateValues({{"share", text}});
    EXPECT_EQ(limited.share, number) << text;
  }
}

TEST(RemoteConfigService, ARefusedValueIsToldAndTheDefaultHolds) {
  SettingsOfLimited();
  RemoteConfigService service;
  Limited limited;
  service.Bind(limited);
  std::string title;
  const auto heard = service.alerted.Subscribe([&](const std::string& t, const std::string&) { title = t; });
  // Key, sent value and expected title of the alert; an empty title means that nothing may be
  // told. For mode, 2.0 is refused although 2 is allowed.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"level", "-1", "Value Below Minimum"},
      {"level", "10", "Value Exceeds Maximum"},
      {"level", "many", "Invalid Value Format"},
      {"mode", "2.0", "Disallowed Value"},
      {"name", " ", "Missing Required Value"},
      {"steps", "[1,", "Invalid JSON Format"},
      {"steps", "[1,", ""},  // told once
      {"mode", "2", ""},
      {"wrong", "5", ""},  // a slip of ours: a line in the log
  };
  for (const auto& [key, value, alert] : cases) {
    title = "";
    // Goes back to the defaults first, so each case starts from the same state and its value is a
    // change.
    service.UpdateValues({});
    service.UpdateValues({{key, value}});
    EXPECT_EQ(title, *alert ? std::string("[RemoteConfigs]: ") + alert : "") << key << " " << value;
    // Whatever was refused, these fields must hold their defaults; mode is not compared, as one of
    // its values is accepted.
    EXPECT_EQ(std::tuple(limited.level, limited.name, limited.wrong), std::tuple(3, "bear", "own"));
    EXPECT_EQ(limited.steps, std::vector{1});
  }
}

// The server sends a good count of 5 and a level of 99, above the maximum of 9. Checked on update,
// the whole answer is dropped and count stays 1; checked on binding, only level falls back to 3
// and count becomes 5.
TEST(RemoteConfigService, OneBadValueCanDropAWholeAnswer) {
  const HttpServer server([](const auto& c) { c.Send(HttpServer::Ok(R"({"count": "5", "level": "99"})")); });
  const auto settings = SettingsOfLimited();
  settings->sourceAddress = server.url;
  const std::pair<ValidationType, int> cases[] = {{ValidationType::UpdateConfigs, 1}, {ValidationType::Bind, 5}};
  for (const auto& [validation, count] : cases) {
    settings->validationType = validation;
    RemoteConfigService service;
    Services services;
    World world(services);
    Limited limited;
    service.Bind(limited);
    int answers = 0;
    const auto heard = service.firebaseRemoteConfigsDataFetched.Subscribe([&] { ++answers; });
    // The fetch goes on only as the world steps. It reports success and one answer in both cases,
    // even where the values were dropped.
    auto start = service.InitializeWithFirebaseAsync();
    while (!start.Done()) world.Step();
    EXPECT_TRUE(start.Result());
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(std::pair(limited.count, limited.level), std::pair(count, 3));
  }
}

// The source of the install may be known before the analytics service is ready. It must be held
// back until then, and handed over once although the world steps twice.
TEST(RemoteConfigService, TheWayOfTheInstallIsHandedOnWhenTheServiceIsReady) {
  struct Sdk : LocalAppServicesSdk {
    bool isReady = false;
    std::string told;
    bool IsReady() const override { return isReady; }
    void SetUserProperty(const std::string& name, const std::string& value) override {
      told += name + "=" + value + " ";
    }
  };
  // Ownership goes to DataServices; the reference only lets the test change and read the fake.
  auto& sdk = static_cast<Sdk&>(*(DataServices::appServices = std::make_unique<Sdk>()));
  Services services;
  World world(services);
  RemoteConfigService::SetMediaSource({.af_status = "Non-organic", .media_source = "friends"});
  EXPECT_EQ(sdk.told, "");
  sdk.isReady = true;
  world.Step();
  world.Step();
  EXPECT_EQ(sdk.told, "media_source=friends ");
  // An organic install is told as organic, whatever its case and whatever source came with it. The
  // service is ready now, so no step is needed.
  RemoteConfigService::SetMediaSource({.af_status = "ORGANIC", .media_source = "x"});
  EXPECT_EQ(sdk.told, "media_source=friends media_source=organic ");
}

TEST(RemoteConfigService, ValidatorsCanBeReplaced) {
  int asked = 0;
  RemoteConfigValidatorService validators([](const auto&, const auto&) {});
  // Counts its calls and refuses from the first one on, since asked is already 1 when it is
  // compared with 0.
  const auto refuse = [&](const RemoteField&, const std::string&) { return RemoteValidationResult{++asked == 0}; };
  // The 5 lies within 0 to 9 and would pass the usual minimum check, so the refusal proves that
  // this one took its place.
  validators.Register(RemoteMark::RemoteMinAttribute, refuse);
  Limited limited;
  // Picks the field by its address among those visited, so only level is validated.
  EachRemoteField(&limited, TypeOf<Limited>(), [&](const RemoteField& field) {
    if (field.value == &limited.level) EXPECT_FALSE(validators.Validate(field, "5"));
  });
  EXPECT_EQ(asked, 1);
}

TEST(RemoteConfigService, TellsWhichTestsBeganAndEnded) {
  SettingsOfLimited();
  struct Log : IAnalyticsImplementor {
    std::string text;
    void SendEvent(const std::string& name, const AnalyticsParameters& parameters, bool) override {
      text += name + parameters.dump() + "\n";
    }
  } log;
  RemoteConfigService service;
  GlobalParametersCollector collector(service);
  AnalyticsAggregator aggregator;
  AnalyticsSenderService analytics(aggregator, collector);
  analytics.AddImplementor(AnalyticsServiceType::AppMetrica, log);
  aggregator.SetHasUserConsent(true);
  ABGroupEventSender sender(analytics, service);
  analytics.Register(sender);
  // Registering the same sender twice must not double its events.
  analytics.Register(sender);
  // Returns what was logged by this update alone and empties the log for the next one.
  const auto told = [&](const RemoteValues& values) {
    service.UpdateValues(values);
    return std::exchange(log.text, "");
  };
  // The end shared by both add events: each already names both groups, so the global parameters
  // are brought up to date before the first is sent.
  const std::string two = R"("ab_group_global":"Speed:B/Shop:A","ab_group":"Speed:B/Shop:A"})";
  EXPECT_EQ(told({{"ABTestName", "Speed"}, {"ABGroupName", "B"}, {"ABTestName2", "Shop"}, {"ABGroupName2", "A"}}),
            R"(ab_group{"action":"add","ab_group_name":"Speed:B",)" + two + "\n" +
                R"(ab_group{"action":"add","ab_group_name":"Shop:A",)" + two + "\n");
  // Speed only changes its group from B to C. The test itself goes on, so neither an end nor a
  // beginning is told.
  EXPECT_EQ(told({{"ABTestName", "Speed"}, {"ABGroupName", "C"}, {"ABTestName2", "Shop"}, {"ABGroupName2", "A"}}), "");
  // Shop is no longer sent, which ends it, and the event's global groups no longer contain it.
  EXPECT_EQ(told({{"ABTestName", "Speed"}, {"ABGroupName", "C"}}),
            R"(ab_group{"action":"remove","ab_group_name":"Shop:A","ab_group_global":"Speed:C","ab_group":"Speed:C"})"
            "\n");
}

TEST(RemoteConfigService, AnUnreadableCacheLeavesTheDefaults) {
  SettingsOfLimited();
  const auto file = Files::DataFolder() / "RemoteConfig/RemoteConfigData.json";
  // Each call builds a new service, as a new start would, and shows what the cache gives it: 7 if
  // it was read, 3 if the defaults stand.
  const auto levelAtStart = [] {
    RemoteConfigService service;
    Limited limited;
    service.Bind(limited);
    return limited.level;
  };
  // The temporary service is there only to write the cache.
  RemoteConfigService().UpdateValues({{"level", "7"}});
  EXPECT_EQ(levelAtStart(), 7);
  const auto sound = Files::Read(file);
  EXPECT_TRUE(sound.starts_with(
      R"({"configs":{"elements":[{"key":"level","value":"7"}]},"data":[{"abTestName":"None","abGroupName":"Base"},)"));
  // A file cut off in the middle, a list instead of an object, a nesting deep enough to exhaust
  // the stack of a recursive parser, and one with good configs but no data. The last shows that
  // the file is taken as a whole or not at all.
  for (const std::string& bad : {sound.substr(0, 50), std::string("[]"),
                                 R"({"configs":)" + std::string(300'000, '[') + std::string(300'000, ']') + "}",
                                 std::string(R"({"configs":{"elements":[{"key":"level","value":"7"}]},"data":[]})")}) {
    Files::WriteAtomically(file, bad);
    EXPECT_EQ(levelAtStart(), 3) << bad;
  }
  std::filesystem::remove(file);
  // A folder with the name of the file makes writing fail, and the new value must still reach the
  // bound field.
  std::filesystem::create_directory(file);  // can't be written
  RemoteConfigService service;
  Limited limited;
  service.Bind(limited);
  service.UpdateValues({{"level", "8"}});
  EXPECT_EQ(limited.level, 8);
}

TEST(RemoteConfigService, TellsAnOutdatedVersion) {
  // Own version, minimum, recommended, verdict and number of alerts. Parts are compared as
  // numbers, so 1.10 is above 1.9, and a missing part counts as lower, so 1.5 is below 1.5.0. An
  // unreadable 7 falls back to the minimum of 1.0, and 0.9 is still too old.
  const std::tuple<const char*, const char*, const char*, CurrentUpdateType, int> cases[] = {
      {"1.4.2", "1.5", "1.6", CurrentUpdateType::Invalid, 0},
      {"1.5.3", "1.5", "1.6", CurrentUpdateType::RecommendedToUpdate, 0},
      {"1.6", "1.5", "1.6", CurrentUpdateType::OK, 0},
      {"1.5", "1.5.0", "1.0", CurrentUpdateType::Invalid, 0},
      {"1.10", "1.9", "1.9", CurrentUpdateType::OK, 0},
      {"0.9", "7", "1.0", CurrentUpdateType::Invalid, 1},  // the default minimum is 1.0
      {"0.9", "1.0", "", CurrentUpdateType::OK, 1},
      {"new", "1.0", "1.0", CurrentUpdateType::OK, 1},
  };
  for (const auto& [own, minimum, recommended, verdict, alerts] : cases) {
    int told = 0;
    RemoteConfigAppVersionRequirement requirement;
    requirement.applicationVersion = own;
    requirement.MinimumSupportedVersion = minimum;
    requirement.RecommendedVersion = recommended;
    // Only the minimum has a default. An empty recommended version has nothing to fall back on, so
    // the verdict is OK and one alert is sent, as it is for an own version that can't be read.
    requirement.defaultValue = [](const std::string& key) {
      return key == "minimum_supported_version" ? std::optional<std::string>("1.0") : std::nullopt;
    };
    requirement.sendAlert = [&](const std::string&, const std::string&) { ++told; };
    EXPECT_EQ(requirement.CheckVersion(), verdict) << own << " " << minimum << " " << recommended;
    EXPECT_EQ(told, alerts) << own << " " << minimum << " " << recommended;
  }
}

// A key without a default never reaches the game, and one that nothing reads is a slip.
TEST(RemoteConfigService, TheDefaultsNameExactlyTheKeysOfTheCode) {
  std::set<std::string> declared, given;
  // The quoted key is optional in the pattern, so a mark that names its key in another way is
  // found too and fails the check below.
  const std::regex mark(R"re(\.remote = ("(\w+)")?)re");
  // The path is relative, so the test has to run in the folder that holds src.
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
  // The tables share one set of keys, so a key given in two of them, even with different types, is
  // reported.
  const auto add = [&](const auto& table) {
    for (const auto& [key, value] : table) EXPECT_TRUE(given.insert(key).second) << key << " has two defaults";
  };
  add(settings->stringValues);
  add(settings->intValues);
  add(settings->floatValues);
  add(settings->boolValues);
  const auto& [recommended, minimum] = settings->updateSettings;
  given.insert({recommended.key, minimum.key});
  // Shows by itself when the pattern has stopped finding the marks.
  EXPECT_GE(declared.size(), 5u);
  EXPECT_EQ(given, declared) << "See assets/settings/RemoteConfigSettings.json";
}
}  // namespace
