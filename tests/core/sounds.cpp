/*
 * Plays sounds by key through SoundManager and checks both what the players report and what the
 * mixed output contains. Files are decoded on workers, and starts, fades and ends move on with the
 * steps of the world. Switches, mutes and pauses are separate reasons for silence, and lifting one
 * leaves the others in force.
 */
#include "core/audio/sound_manager.h"
#include "engine/audio/audio_output.h"
#include "engine/math/random.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/workers.h"

namespace {
class SoundManagerTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) {
      // Lets the decoding finish first, so a sound starts after the same number of steps on any
      // machine.
      Workers::WaitAll();
      world_.Step();
    }
  }
  // What was heard in the latest step.
  static float Loudness() {
    const auto mixed = AudioOutput::Main().Mixed();
    // The highest absolute sample, so 0 means complete silence. The mix must not be empty, since
    // max needs at least one value.
    return std::ranges::max(mixed | std::views::transform([](float sample) { return std::abs(sample); }));
  }
  std::vector<std::string> PlayedClips() const {
    std::vector<std::string> clips;
    for (const auto* source : sounds_.GetNode().GetAllInChildren<AudioSource>())
      if (source->IsPlaying()) clips.push_back(source->clip.Path());
    return clips;
  }
  Services services_;
  World world_{services_};
  SoundManager& sounds_ = world_.Root().AddChild("sounds").Add<SoundManager>();
};
}  // namespace

TEST_F(SoundManagerTest, PlaysByKeyUntilItIsOverOrStopped) {
  sounds_.Initialize();
  sounds_.PlayAudioWithKey("main_theme");
  sounds_.PlayAudioWithKey("button_press_3");
  // An unknown key is ignored.
  sounds_.PlayAudioWithKey("nobody knows this one");
  EXPECT_TRUE(sounds_.IsPlaying("main_theme") && sounds_.IsPlaying("button_press_3"));
  // Three seconds: the button's sound is over by then, the music is not.
  Steps(180);
  EXPECT_GT(Loudness(), 0);
  EXPECT_TRUE(sounds_.IsPlaying("main_theme"));
  EXPECT_FALSE(sounds_.IsPlaying("button_press_3"));

  sounds_.PlayAudioWithKey("main_menu_theme");  // there is one music at a time
  EXPECT_FALSE(sounds_.IsPlaying("main_theme"));
  // A sound stopped this early must not begin once its decoding is done.
  sounds_.StopAudioWithKey("main_menu_theme");  // while it is being decoded
  Steps(20);
  EXPECT_GT(Loudness(), 0) << "the music before it still fades";
  Steps(40);
  EXPECT_FALSE(sounds_.IsPlaying("main_menu_theme"));
  EXPECT_EQ(Loudness(), 0);
}

TEST_F(SoundManagerTest, HonoursTheSwitchesAndRemembersThem) {
  // Set before Initialize, so that the manager starts with the stored switch.
  Preferences::Main().SetInt("sound_key", 0);
  sounds_.Initialize();
  EXPECT_TRUE(sounds_.IsMusicEnabled() && !sounds_.IsSoundsEnabled());
  sounds_.PlayAudioWithKey("snowball_rolling");
  Steps(20);
  EXPECT_EQ(Loudness(), 0);
  sounds_.SetStateSounds(true);
  Steps(20);
  // A sound asked for while sounds are off isn't refused: it becomes audible when they are
  // switched on.
  EXPECT_GT(Loudness(), 0);
  EXPECT_EQ(Preferences::Main().GetInt("sound_key"), 1);

  sounds_.MuteAll();
  Steps(10);
  EXPECT_EQ(Loudness(), 0);
  sounds_.SetStateMusic(false);
  sounds_.PlayAudioWithKey("main_theme");
  // Leaves only the music, so that whatever is heard after UnmuteAll would have to come from it.
  sounds_.StopAudioWithKey("snowball_rolling");
  sounds_.UnmuteAll();
  Steps(60);
  EXPECT_EQ(Loudness(), 0) << "the music stays off";
  // The default of 1 makes the check fail if nothing was stored.
  EXPECT_EQ(Preferences::Main().GetInt("music_key", 1), 0);
}

TEST_F(SoundManagerTest, VariantsInSeriesClimbUntilAPause) {
  sounds_.Initialize();
  sounds_.PlayAudioWithKey("announcer_combo");
  sounds_.PlayAudioWithKey("announcer_combo");
  const std::vector<std::string> climb{"sound/effects/combo_1.ogg", "sound/effects/combo_2.ogg"};
  EXPECT_EQ(PlayedClips(), climb);
  // Stopped so that only the next variant is in the list.
  sounds_.StopAudioWithKey("announcer_combo");
  // After five and a half seconds the series begins again with its first file.
  Steps(330);
  sounds_.PlayAudioWithKey("announcer_combo");
  EXPECT_EQ(PlayedClips(), std::vector{climb.front()});
}

TEST_F(SoundManagerTest, ItsChoicesDontChangeTheGame) {
  sounds_.Initialize();
  Random::Seed(1);
  const double next = Random::Unit();
  // The same seed gives the same next number, unless playing the sound draws one from the game's
  // generator in between.
  Random::Seed(1);
  sounds_.PlayAudioWithKey("bear_hit");
  EXPECT_EQ(Random::Unit(), next);
}

TEST_F(SoundManagerTest, TellsTheEndOfASound) {
  sounds_.Initialize();
  int ends = 0;
  const auto count = [&](AudioSourceWrapper&) { ++ends; };
  sounds_.PlayAudioWithKey("button_press_3", count);
  sounds_.PlayAudioWithKey("snowball_rolling", count);
  Steps(180);
  EXPECT_EQ(ends, 1) << "the snowball rolls on";
  sounds_.StopAll();
  // The callback isn't called from within StopAll but in a later step.
  EXPECT_EQ(ends, 1);
  Steps(2);
  EXPECT_EQ(ends, 2);
  EXPECT_EQ(sounds_.PlayAudioWithKey("nobody knows this one"), nullptr);
}

TEST_F(SoundManagerTest, GoesOnWhenTheLastReasonIsGone) {
  sounds_.Initialize();
  // PlayAudioWithKey gives null for an unknown key; this one is in the table.
  auto& player = *sounds_.PlayAudioWithKey("snowball_rolling", Vec2{300, 0});
  EXPECT_EQ(player.ToString(),
            "[AudioSourceWrapper] clip = sound/effects/snowball_roll.ogg; isPlaying = True; loop = True");
  sounds_.MuteAll("ad");
  player.Mute("ad");
  player.Mute("talk");
  // Leaves the player's own reasons alone. It stays muted until both "ad" and "talk" are taken
  // back.
  sounds_.UnmuteAll();
  player.Unmute("ad");
  EXPECT_TRUE(player.IsMuted());
  player.Unmute("talk");
  EXPECT_FALSE(player.IsMuted());

  player.Pause("menu");
  sounds_.PauseAll();
  Steps(10);
  const float time = player.Time();
  // Lifts the general pause only; "menu" still holds the player, so its time doesn't move.
  sounds_.UnpauseAll();
  Steps(10);
  EXPECT_EQ(player.Time(), time);
  EXPECT_TRUE(sounds_.IsPlaying("snowball_rolling")) << "it only rests";
  player.Unpause("menu");
  Steps(10);
  EXPECT_GT(player.Time(), time);
}

TEST_F(SoundManagerTest, SoundsMayBeAddedAndLimited) {
  sounds_.Initialize();
  std::string told;
  const auto music = sounds_.OnMusicChanged.Subscribe([&](bool on) { told += on ? "music " : "silence "; });
  sounds_.SetStateMusic(false);
  sounds_.SetStateMusic(true);
  EXPECT_EQ(told, "silence music ");

  const SoundConfig roll{.files = {Asset<Sound>("sound/effects/snowball_roll.ogg")}, .loop = true};
  // The key exists already, so this changes nothing. The last check sees that bear_hit still
  // doesn't loop.
  sounds_.AddSound("bear_hit", roll, false, 2);
  sounds_.AddSound("roll", roll, false, 2);
  const auto* first = sounds_.PlayAudioWithKey("roll");
  const auto* second = sounds_.PlayAudioWithKey("roll");
  const auto* third = sounds_.PlayAudioWithKey("roll");
  // With a limit of 2, the third makes room by ending the second, and the first plays on.
  EXPECT_TRUE(first->IsPlaying() && !second->IsPlaying() && third->IsPlaying());
  EXPECT_FALSE(sounds_.PlayAudioWithKey("bear_hit")->Loop()) << "it was there and stays as it is";
}

TEST_F(SoundManagerTest, EveryFileOfTheTableCanBePlayed) {
  const auto& table = *Asset<SoundTable>("sound/sounds.json");
  for (const auto& [key, config] : table.sounds)
    for (const auto& file : config.files) file->Prepare();
  Workers::WaitAll();
  for (const auto& [key, config] : table.sounds)
    for (const auto& file : config.files) EXPECT_EQ(file->GetState(), Sound::State::Ready) << key;
}
