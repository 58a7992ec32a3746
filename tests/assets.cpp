#include <sndfile.hh>

#include "core/util/localization_manager.h"
#include "engine/animation/skeleton.h"
#include "engine/platform/files.h"
#include "engine/render/drawing.h"
#include "engine/scene/template.h"
#include "engine/time/workers.h"
#include "engine/ui/font.h"

// Every file of assets/ is what the game takes it for.
namespace {
using Check = std::function<void(const std::string& path)>;

// All that is wrong at once, each with its file. Checks that may run on any thread share all cores.
void CheckEach(const std::vector<std::string>& paths, const Check& check, bool anyThread = false) {
  EXPECT_FALSE(paths.empty());
  std::vector<std::string> problems(paths.size());
  const auto checkOne = [&](std::size_t i) {
    try {
      check(paths[i]);
    } catch (const std::exception& e) {
      problems[i] = e.what();
    }
  };
  if (anyThread)
    Workers::ForEach(paths.size(), checkOne);
  else
    for (std::size_t i = 0; i < paths.size(); ++i) checkOne(i);
  for (std::size_t i = 0; i < paths.size(); ++i) EXPECT_EQ(problems[i], "") << paths[i];
}

std::vector<std::string> AssetsOf(const std::string& folder, std::string_view ending) {
  auto paths = Files::ListAssets(folder);
  std::erase_if(paths, [&](const std::string& path) { return !path.ends_with(ending); });
  return paths;
}

// A text is shown by its key: one that does not exist would show the key itself.
void CheckTexts(const Node& root) {
  for (const auto* text : root.GetAllInChildren<LocalizedText>(Node::Inactive::Include))
    if (!text->key.empty() && !LocalizationManager::HasText(text->key))  // empty: filled at run time
      throw std::runtime_error(text->GetNode().name + ": no text is called \"" + text->key + "\"");
}

// Whatever is no template, character or list of drawn screens names its type.
void CheckJson(const std::string& path) {
  if (path.starts_with("art/clips/")) {
    Asset<Skeleton>{path};
    return;
  }
  const auto json = nlohmann::json::parse(Files::ReadAsset(path));
  if (path == "art/screens/layouts.json") {
    for (const auto& [name, screen] : json.items()) Asset<Template>("layout:" + name);
  } else if (json.contains("type")) {
    const auto type = json["type"].get<std::string>();
    const auto found = SettingsTypes().find(type);
    if (found == SettingsTypes().end()) throw std::runtime_error("no settings are called \"" + type + "\"");
    found->second(path);
  } else {
    CheckTexts(Asset<Template>(path)->Root());
  }
}

TEST(Assets, TemplatesSettingsTextsAndCharactersLoad) { CheckEach(AssetsOf("", ".json"), CheckJson); }

TEST(Assets, DrawingsCanBeDrawn) {
  CheckEach(
      AssetsOf("art", ".svg"),
      [](const std::string& path) {
        const Drawing drawing(Files::ReadAsset(path));
        if (!drawing.VisibleArea(nullptr)) throw std::runtime_error("nothing is to be seen");
      },
      true);
}

TEST(Assets, FontsHaveTheLettersOfEveryday) {
  for (const char* ending : {".ttf", ".otf"})
    CheckEach(AssetsOf("fonts", ending), [](const std::string& path) {
      if (Asset<Font>(path)->Advance(U'd') <= 0) throw std::runtime_error("it has no \"d\"");
    });
}

TEST(Assets, SoundsCanBePlayed) {
  CheckEach(
      AssetsOf("sound", ".ogg"),
      [](const std::string& path) {
        SndfileHandle file((Files::AssetFolder() / path).string());
        if (file.error()) throw std::runtime_error(file.strError());
        if (file.frames() <= 0 || file.channels() < 1 || file.channels() > 2)
          throw std::runtime_error("it must be mono or stereo, and not empty");
      },
      true);
}
}  // namespace
