/*
 * Checks sound by listening to what is mixed. Clips are written as small files into a folder of
 * the test's own, loaded as assets and played by sources in a world; the mixed samples of the
 * steps are gathered in one buffer, where loudness, gaps and silence can be measured. Most tests
 * mix as part of the world's steps, so game time alone decides when a sound ends. The last one
 * opens a card through SDL's dummy driver and then loses it again.
 */
#include <SDL.h>
#include <unistd.h>

#include <fstream>
#include <sndfile.hh>

#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"
#include "engine/log.h"
#include "engine/render/camera.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/workers.h"

namespace {
constexpr int kPerStep = AudioOutput::kSamplesPerStep;
constexpr float kLevel = 0.25f;

// Owns the folder, the world and the recording. A test makes a clip with Clip, gives it to a node
// with Source, and moves time with Steps or Peak; nothing is recorded outside these two.
class AudioTest : public testing::Test {
 protected:
  void SetUp() override { std::filesystem::create_directories(folder_); }
  void TearDown() override { std::filesystem::remove_all(folder_); }

  static float Flat(int) { return kLevel; }
  Asset<Sound> Clip(const std::string& name, int length, const std::function<float(int)>& wave = Flat, int channels = 1,
                    int format = SF_FORMAT_WAV | SF_FORMAT_PCM_16) const {
    std::vector<float> samples;
    // Writes the same value to each channel, side by side, as an interleaved file needs it.
    for (int i = 0; i < length; ++i) samples.insert(samples.end(), static_cast<std::size_t>(channels), wave(i));
    {
      // The block around the file closes it before the asset is made; until then the header and
      // the last samples may not be on disk.
      SndfileHandle file((folder_ / name).string(), SFM_WRITE, format, channels, AudioOutput::kRate);
      // Counts frames, not single values: 100 frames of a stereo clip are 200 floats.
      file.writef(samples.data(), length);
    }
    return Asset<Sound>((folder_ / name).string());
  }
  AudioSource& Source(Asset<Sound> clip) {
    return world_.Root().AddChild("source").Add<AudioSource>([&](AudioSource& s) { s.clip = std::move(clip); });
  }
  // Steps as headless mode does; what was mixed is appended.
  void Steps(int count) {
    while (count-- > 0) {
      // Loading happens on worker threads. Waiting for them first makes the result independent of
      // their speed, so a clip asked for before a step is ready in it.
      Workers::WaitAll();
      world_.Step();
      const auto mixed = AudioOutput::Main().Mixed();
      heard_.insert(heard_.end(), mixed.begin(), mixed.end());
    }
  }
  // The loudest sample of the next steps, past the ramps to new values.
  struct Peaks {
    float left = 0, right = 0;
  };
  // Throws away two steps and whatever was recorded before, then measures. The samples alternate
  // between left and right, so even places are left and odd ones right.
  Peaks Peak(int steps = 2) {
    Steps(2);
    heard_.clear();
    Steps(steps);
    Peaks peaks;
    for (std::size_t i = 0; i < heard_.size(); i += 2) {
      peaks.left = std::max(peaks.left, std::abs(heard_[i]));
      peaks.right = std::max(peaks.right, std::abs(heard_[i + 1]));
    }
    return peaks;
  }

  // Assets are kept for good, so no two tests may share a path.
  static inline int tests_ = 0;
  // The process id keeps parallel runs apart, and the counter keeps apart the tests of one run,
  // since googletest makes a new fixture for each.
  std::filesystem::path folder_ =
      std::filesystem::temp_directory_path() / fmt::format("audio-{}-{}", getpid(), ++tests_);
  Services services_;
  World world_{services_};
  std::vector<float> heard_;
};

TEST_F(AudioTest, SoundsEndInGameTime) {
  struct Case {
    int samples;
    float pitch;
    int steps;
  };
  // Ten steps' worth of samples last ten steps, and five at double pitch. The clip of 100 samples
  // is over within its first step.
  for (const auto& [samples, pitch, steps] : {Case{10 * kPerStep, 1, 10}, {100, 1, 1}, {10 * kPerStep, 2, 5}}) {
    AudioSource& source = Source(Clip(fmt::format("{}-{}.wav", samples, pitch), samples));
    source.pitch = pitch;
    int ended = 0, at = 0;
    const auto listening = source.ended.Subscribe([&] { ++ended; });
    source.Play();
    // Thirty steps go far beyond the longest case, so an end told twice would be counted.
    for (int step = 1; step <= 30; ++step) {
      Steps(1);
      if (source.IsPlaying()) {
        EXPECT_NEAR(source.Time(), static_cast<float>(step) * pitch / 60, 0.001f);
      } else if (!at) {
        at = step;
      }
    }
    EXPECT_NEAR(at, steps, 1) << samples << " at " << pitch;  // OpenAL tells one mix later
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(source.Time(), 0);
  }
}

TEST_F(AudioTest, NothingStartsAfterStop) {
  // The second clip is silent and one step long. Any sound heard while it is in use must therefore
  // come from the first.
  const auto clip = Clip("a.wav", 100 * kPerStep), other = Clip("b.wav", kPerStep, [](int) { return 0.f; });
  AudioSource& source = Source(clip);
  int ended = 0;
  const auto listening = source.ended.Subscribe([&] { ++ended; });

  source.Play();  // stopped while its clip loads
  // A source counts as playing from the call on, even though its clip is still loading.
  EXPECT_TRUE(source.IsPlaying());
  source.Stop();
  EXPECT_EQ(Peak().left, 0);

  source.Play();  // paused while it loads, then used for another clip
  source.Pause();
  EXPECT_EQ(Peak().left, 0);
  source.clip = other;
  source.Play();
  EXPECT_EQ(Peak().left, 0);
  // This one end belongs to the silent clip, which ran out. Neither Stop nor the change of clip
  // has told one.
  EXPECT_EQ(ended, 1);

  source.clip = clip;
  source.Play();
  EXPECT_GT(Peak().left, 0);
  source.GetNode().SetActive(false);
  Steps(1);  // the fade
  EXPECT_EQ(Peak().left, 0);
  EXPECT_FALSE(source.IsPlaying());

  AudioSource& gone = Source(clip);
  gone.Play();
  Steps(1);
  // The reference must not be used after this, so the checks below rely on the recording and on
  // the count of the other source.
  gone.GetNode().Destroy();
  Steps(1);
  EXPECT_EQ(Peak().left, 0);
  // Still the one from before: switching the node off told no end either.
  EXPECT_EQ(ended, 1);
}

TEST_F(AudioTest, PausesWhereItStands) {
  AudioSource& source = Source(Clip("a.wav", 20 * kPerStep));
  source.Play();
  Steps(10);
  source.Pause();
  const float time = source.Time();
  EXPECT_GT(time, 0);
  // Peak lets 32 steps pass, more than the ten the clip has left. Had it run on silently, it would
  // be over by now.
  EXPECT_EQ(Peak(30).left, 0);
  EXPECT_EQ(source.Time(), time);
  source.Resume();
  Steps(5);
  EXPECT_NEAR(source.Time(), time + 5 / 60.f, 0.001f);
  // With these, 25 steps have been played of a clip that lasts 20.
  Steps(10);
  EXPECT_FALSE(source.IsPlaying());
  source.Resume();  // over is over
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, LoopsWithoutAGap) {
  // Whole waves, so that any gap or click would stand out between neighbouring samples.
  constexpr int kLength = 4410;
  // The angle per sample. Ten waves fill the 4410 samples exactly, so the last sample leads
  // smoothly into the first.
  constexpr float kTurn = 2 * std::numbers::pi_v<float> * 10 / kLength;
  AudioSource& source = Source(Clip(
      "wave.wav", kLength, [](int i) { return kLevel * std::sin(kTurn * float(i)); }, 2));
  source.loop = true;
  source.Play();
  // Lets the sound begin before the recording that counts, since its start may look like a jump.
  Steps(3);
  heard_.clear();
  Steps(60);
  EXPECT_TRUE(source.IsPlaying());
  float jump = 0, peak = 0;
  // Starts at 2 and compares with the value two places back, which is the same channel one frame
  // earlier.
  for (std::size_t i = 2; i < heard_.size(); i += 2) {
    jump = std::max(jump, std::abs(heard_[i] - heard_[i - 2]));
    peak = std::max(peak, heard_[i]);
  }
  EXPECT_NEAR(peak, kLevel, 0.001f);
  // A sine changes fastest where it crosses zero, by level times angle: 0.25 * 0.01425, about
  // 0.0036 a sample. Ten percent are added for rounding.
  EXPECT_LT(jump, kLevel * kTurn * 1.1f);
}

TEST_F(AudioTest, ALongClipIsDecodedAsItPlays) {
  // Louder and louder, so that a part in the wrong place would stand out.
  constexpr int kLength = 16 * AudioOutput::kRate;
  AudioSource& source = Source(Clip("long.wav", kLength, [](int i) { return kLevel * float(i) / kLength; }));
  source.Play();
  for (int second = 1; second <= 15; ++second) {
    Steps(60);
    // A buffer of 0 shows that the clip has not been decoded as a whole.
    EXPECT_EQ(source.clip->Buffer(), 0u);
    EXPECT_NEAR(source.Time(), static_cast<float>(second), 0.01f);
    // The recording reaches back to the start and the loudness grows evenly, so the last sample is
    // twice the one in the middle: after 4 s it has the level of second 4, the middle that of
    // second 2.
    EXPECT_NEAR(heard_.back(), heard_[heard_.size() / 2 - 1] * 2, 0.01f) << second;
  }
  // Looping is switched on at 15 s, while the clip plays. Two more seconds pass the end at 16 s
  // and stand 1 s into the next round.
  source.loop = true;
  Steps(120);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Time(), 1, 0.01f);
  // The source is free at once, but its sound fades for half a second. After 10 steps, 0.17 s, it
  // can still be heard; after 40 steps, 0.67 s, it is gone.
  source.Stop(0.5f);
  EXPECT_FALSE(source.IsPlaying());
  Steps(10);
  EXPECT_GT(heard_.back(), 0) << "it dies away";
  // The comma makes the steps run before the last sample is read.
  EXPECT_EQ((Steps(30), heard_.back()), 0);

  source.loop = false;
  source.Play();
  // The full 16 s and five steps to spare, which also shows that playing after a stop begins at
  // the start.
  Steps(16 * 60 + 5);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, VolumePanAndGroups) {
  AudioSource& source = Source(Clip("flat.wav", 44'100));
  source.loop = true;
  source.outputGroup = MixerGroup::Effects;
  source.Play();
  const auto [left, right] = Peak();
  EXPECT_GT(left, kLevel / 2);
  EXPECT_FLOAT_EQ(left, right);

  // The level of 0.25 leaves room for doubling without reaching the limit of 1.
  source.volume = 2;
  EXPECT_NEAR(Peak().left, 2 * left, 0.001f);
  source.volume = 1;
  source.stereoPan = 1;
  EXPECT_NEAR(Peak().left, 0, 0.001f);
  EXPECT_NEAR(Peak().right, kLevel, 0.001f);
  // Halfway to the left the right channel gets quieter but does not fall silent.
  source.stereoPan = -0.5f;
  const auto leaning = Peak();
  EXPECT_GT(leaning.left, 2 * leaning.right);
  EXPECT_GT(leaning.right, 0.01f);
  source.stereoPan = 0;

  // Volumes of groups are in decibels: -20 dB is a factor of 0.1. The -6.0206 dB of the master
  // halve that again, which gives a twentieth.
  EXPECT_TRUE(Mixer::SetVolume("Effects", -20));
  EXPECT_NEAR(Peak().left, left / 10, 0.001f);
  Mixer::SetVolume(MixerGroup::Master, -6.0206f);
  EXPECT_NEAR(Peak().left, left / 20, 0.001f);
  EXPECT_TRUE(Mixer::SetVolume("Effects", -100));
  EXPECT_EQ(Peak().left, 0);
  // An unknown group is reported by the result, not by an exception.
  EXPECT_FALSE(Mixer::SetVolume("Drums", -100));
  // Mixer levels do not belong to a source, so they are put back by hand. Muting the music next
  // must leave this source alone, as it plays into Effects.
  EXPECT_TRUE(Mixer::SetVolume("Effects", 0));
  Mixer::SetVolume(MixerGroup::Master, 0);
  Mixer::SetVolume(MixerGroup::Music, -100);
  EXPECT_NEAR(Peak().left, left, 0.001f);
  source.muted = true;
  EXPECT_EQ(Peak().left, 0);
}

TEST_F(AudioTest, SoundsFromItsPlace) {
  world_.Root().AddChild("camera").Add<Camera>().GetNode().SetPosition({1000, 0});
  AudioSource& source = Source(Clip("flat.wav", 44'100));
  source.loop = true;
  source.minDistance = 100;
  source.maxDistance = 500;
  source.Play();
  const float full = Peak().left;  // far away, yet flat: no blend
  source.spatialBlend = 1;
  // At this spread the left channel keeps its share although the source stands to the right, so
  // the next two checks measure distance alone.
  source.spread = 180;
  source.GetNode().SetPosition({1200, 0});
  // The source is 200 from the camera, twice the minDistance of 100, which halves the level.
  EXPECT_NEAR(Peak().left, full / 2, 0.001f);
  // Falls evenly between the two distances: (500 - 200) / (500 - 100) = 0.75.
  source.rolloffMode = RolloffMode::Linear;
  EXPECT_NEAR(Peak().left, full * 0.75f, 0.001f);
  source.spread = 0;
  EXPECT_NEAR(Peak().left, 0, 0.001f);
  EXPECT_GT(Peak().right, 0.1f);
  // Now 1000 away from the camera, beyond the maxDistance of 500.
  source.GetNode().SetPosition({0, 0});
  EXPECT_EQ(Peak().right, 0);
}

TEST_F(AudioTest, TheLeastImportantMakeRoom) {
  const auto clip = Clip("flat.wav", 44'100);
  std::vector<AudioSource*> sources;
  std::vector<int> ended;
  std::vector<Subscription> listening;
  const auto play = [&](float volume, int priority, bool loop) {
    AudioSource& source = Source(clip);
    source.volume = volume;
    source.priority = priority;
    source.loop = loop;
    // Takes the index before the source is added to the list, so it is the place the source is
    // about to get.
    listening.push_back(source.ended.Subscribe([&ended, i = static_cast<int>(sources.size())] { ended.push_back(i); }));
    sources.push_back(&source);
    source.Play();
  };
  play(0.01f, 128, true);  // music, turned down
  play(0.01f, 0, false);
  // Fills up to 32 sources, which may all sound together. Number 9 is the quietest.
  for (int i = 2; i < 32; ++i) play(i == 9 ? 0.005f : 0.01f, 128, false);
  Steps(1);
  EXPECT_TRUE(ended.empty());
  for (int i = 0; i < 3; ++i) play(0.01f, 128, false);
  play(0.01f, 200, false);
  Steps(1);
  // Four are too many. Among equal priorities the quietest goes first, which is 9, then the
  // oldest, 2 and 3. Source 35 gives way itself, because a larger number means less important. The
  // looping source 0 is older than 2 and just as quiet, yet it stays.
  EXPECT_EQ(ended, (std::vector{9, 2, 3, 35}));
  for (int i = 0; i < 500; ++i) play(0.01f, 128, false);
  Steps(1);
  EXPECT_EQ(std::ranges::count_if(sources, &AudioSource::IsPlaying), 32);
  EXPECT_TRUE(sources[0]->IsPlaying() && sources[1]->IsPlaying());
  // Long enough for the clips to run out, so the looping source is the last one left.
  Steps(70);
  EXPECT_EQ(std::ranges::count_if(sources, &AudioSource::IsPlaying), 1);
}

TEST_F(AudioTest, HandlersOfTheEndMayDoAnything) {
  std::string log;
  const LogListener listener([&](LogLevel, std::string_view text) { log += text; });
  AudioSource &again = Source(Clip("short.wav", 100)), &fails = Source(again.clip), &dies = Source(again.clip);
  int rounds = 0;
  // The three sources share a clip and start together. At the first end this handler starts its
  // own source anew and destroys another, whose end must then not be told.
  const auto replay = again.ended.Subscribe([&] {
    if (++rounds < 5) again.Play();
    if (rounds == 1) dies.GetNode().Destroy();
  });
  // The exception must end up in the log and may not keep the other source from its rounds.
  const auto fail = fails.ended.Subscribe([] { throw std::runtime_error("bad luck"); });
  const auto never = dies.ended.Subscribe([] { FAIL(); });
  again.Play();
  fails.Play();
  dies.Play();
  Steps(20);
  EXPECT_EQ(rounds, 5);
  EXPECT_NE(log.find("bad luck"), std::string::npos);
}

TEST_F(AudioTest, FilesAreCheckedOnce) {
  EXPECT_THROW(Asset<Sound>("sound/none.ogg"), std::runtime_error);

  std::string log;
  const LogListener listener([&](LogLevel, std::string_view text) { log += text; });
  // The temporary stream is closed at the end of this statement, so the file is complete before
  // the asset is made.
  std::ofstream(folder_ / "wrong.ogg") << "no music";
  // Making the asset succeeds because the file exists. Its contents are found wrong when it is
  // played: the log names the file, and the source ends as usual, so nobody waits for it.
  AudioSource& wrong = Source(Asset<Sound>((folder_ / "wrong.ogg").string()));
  bool ended = false;
  const auto listening = wrong.ended.Subscribe([&] { ended = true; });
  wrong.Play();
  Steps(1);
  EXPECT_TRUE(ended);
  EXPECT_NE(log.find("wrong.ogg"), std::string::npos);

  AudioSource& good = Source(Clip(
      "good.ogg", 44'100, [](int i) { return kLevel * std::sin(float(i) / 20); }, 2, SF_FORMAT_OGG | SF_FORMAT_VORBIS));
  good.Play();
  // Vorbis is lossy, hence the wider tolerance.
  EXPECT_NEAR(Peak(10).right, kLevel, 0.02f);
}

// SDL's dummy driver plays in real time.
TEST_F(AudioTest, ACardPlaysByItself) {
  // SDL reads the variable when its audio starts, so it has to be set before the card is opened.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  ASSERT_TRUE(AudioOutput::Main().OpenCard());
  AudioSource& source = Source(Clip("flat.wav", 4'410));
  source.Play();
  Workers::WaitAll();
  // Gives up after about 5 s. The card sets the pace here, so the loop has to let real time pass
  // between the steps.
  for (int i = 0; i < 500 && source.IsPlaying(); ++i) {
    world_.Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  EXPECT_FALSE(source.IsPlaying());

  // The card is lost: the steps mix again.
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  // No driver has this name, which keeps the card from being opened again.
  setenv("SDL_AUDIODRIVER", "none", 1);
  source.Play();
  Steps(10);
  EXPECT_FALSE(source.IsPlaying());
}
}  // namespace
