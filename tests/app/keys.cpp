/*
 * Searches the source and the scene data for the names of effects, sounds and texts and checks
 * that each one found exists, so a misspelt name fails here and not during play. A second test
 * compares the sound table with AudioKeys in both directions. The folders are relative paths, so
 * the tests have to run from the project's root.
 */
#include <regex>

#include "core/audio/sound_table.h"
#include "core/keys/audio_keys.h"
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
        // Adds the path of the file to whatever check fails inside `found`, which knows only the
        // key.
        SCOPED_TRACE(file.path().string());
        found((*match)[1]);
      }
    }
}
}  // namespace

TEST(Keys, EverythingThatTheGameAsksForByNameIsThere) {
  const auto& effects = Asset<ParticleEffects>("effects/effects.json")->effects;
  int count = 0;
  // Takes quoted names such as "FXSnow" or "FxSnow": an F, an x in either case, then a capital
  // letter.
  ForEachKey(std::regex(R"re("(F[xX][A-Z]\w+|BombExplosion)")re"), [&](const std::string& key) {
    ++count;
    EXPECT_TRUE(effects.contains(key)) << "no effect " << key;
  });
  // A pattern that no longer matches anything would let the test pass without checking a single
  // key.
  EXPECT_GT(count, 10);

  const auto& sounds = Asset<SoundTable>("sound/sounds.json")->sounds;
  count = 0;
  // PlayAudioWithKey("key"), kSound = "key", "collideSoundName": "key"
  ForEachKey(std::regex(R"re((?:[sS]ound|[aA]udio)\w*"?(?:\(| = |: ?|\{)"(\w+)")re"), [&](const std::string& key) {
    ++count;
    EXPECT_TRUE(sounds.contains(key)) << "no sound " << key;
  });
  EXPECT_GT(count, 10);

  // A key has to end in a letter, digit or underscore, so a beginning such as "ui.menu." that gets
  // its rest at run time is left out.
  ForEachKey(std::regex(R"re("((?:ui|notifications)\.[\w.-]*\w)")re"),
             [&](const std::string& key) { EXPECT_TRUE(LocalizationManager::HasText(key)) << "no text " << key; });
}

TEST(Keys, EachSoundHasItsOneName) {
  const auto& sounds = Asset<SoundTable>("sound/sounds.json")->sounds;
  const std::string table = Files::Read("src/core/keys/audio_keys.h");
  // Asks for at least one character between the quotes, so the empty name of EMPTY isn't
  // collected.
  const std::regex pattern(R"re(auto \w+ = "(\w+)";)re");
  std::set<std::string> named;
  for (std::sregex_iterator
           match(table.begin() + static_cast<std::ptrdiff_t>(table.find("struct Music")), table.end(), pattern),
       end;
       match != end; ++match) {
    // The insertion fails if the name is already there, which means that two constants hold the
    // same sound.
    EXPECT_TRUE(named.insert((*match)[1]).second) << (*match)[1] << " has two names";
    EXPECT_TRUE(sounds.contains((*match)[1])) << "no sound " << (*match)[1];
  }
  for (const auto& [key, config] : sounds) EXPECT_TRUE(named.contains(key)) << key << " has no name in AudioKeys";
  EXPECT_STREQ(AudioKeys::InGame::PENGUIN_IDEAL_KICK, "penguin_amazing_kick");
  EXPECT_STREQ(AudioKeys::InGame::EMPTY, "");
}
