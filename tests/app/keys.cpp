#include <regex>

#include "core/audio/sound_table.h"
#include "core/util/localization_manager.h"
#include "engine/platform/files.h"
#include "engine/render/particle_effects.h"

namespace {
// Calls `found` with what the pattern's first group matches, in the code and in the data of scenes.
void ForEachKey(const std::regex& pattern, const std::function<void(const std::string& key)>& found) {
  for (const char* folder : {"src", "assets/templates", "assets/settings"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file()) continue;
      const std::string text = Files::Read(file.path());
      for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match) {
        SCOPED_TRACE(file.path().string());
        found((*match)[1]);
      }
    }
}
}  // namespace

TEST(Keys, EverythingThatTheGameAsksForByNameIsThere) {
  const auto& effects = Asset<ParticleEffects>("effects/effects.json")->effects;
  int count = 0;
  ForEachKey(std::regex(R"re("(F[xX][A-Z]\w+|BombExplosion)")re"), [&](const std::string& key) {
    ++count;
    EXPECT_TRUE(effects.contains(key)) << "no effect " << key;
  });
  EXPECT_GT(count, 10);

  const auto& sounds = Asset<SoundTable>("sound/sounds.json")->sounds;
  count = 0;
  // PlayAudioWithKey("key"), kSound = "key", "collideSoundName": "key"
  ForEachKey(std::regex(R"re((?:[sS]ound|[aA]udio)\w*"?(?:\(| = |: ?|\{)"(\w+)")re"), [&](const std::string& key) {
    ++count;
    EXPECT_TRUE(sounds.contains(key)) << "no sound " << key;
  });
  EXPECT_GT(count, 10);

  ForEachKey(std::regex(R"re("((?:ui|notifications)\.[\w.-]*\w)")re"),
             [&](const std::string& key) { EXPECT_TRUE(LocalizationManager::HasText(key)) << "no text " << key; });
}
