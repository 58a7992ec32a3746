/*
 * Plays a clip through one OpenAL source, from a single buffer or, for a long clip, from a queue
 * that Stream refills. Set must be called every step while a voice plays, since it also feeds that
 * queue. Voices given to FadeOut live on in fading_ until AdvanceFading has counted them down.
 */
#include "engine/audio/voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <future>

#include "engine/audio/sound.h"
#include "engine/audio/sound_file.h"

namespace {
constexpr float kMaxGain = 16, kMinPitch = 0.01f;
constexpr int kSilentSteps = 4;  // longer than a sound card's buffer

ALint Get(ALuint source, ALenum what) {
  ALint value = 0;
  alGetSourcei(source, what, &value);
  return value;
}
}  // namespace

// The next second of a long clip in parts that take turns. While they play, the part after them is decoded
// in the background.
class Voice::Stream {
 public:
  explicit Stream(const std::string& path) : file_(path) {
    alGenBuffers(static_cast<ALsizei>(parts_.size()), parts_.data());
    idle_.assign(parts_.begin(), parts_.end());
    DecodeNext();
  }
  ~Stream() { alDeleteBuffers(static_cast<ALsizei>(parts_.size()), parts_.data()); }
  Stream(const Stream&) = delete;
  Stream& operator=(const Stream&) = delete;

  void Feed(ALuint source, bool repeats) {
    for (ALint played = Get(source, AL_BUFFERS_PROCESSED); played > 0; --played) {
      ALuint part = 0;
      alSourceUnqueueBuffers(source, 1, &part);
      idle_.push_back(part);
      // Wraps when the clip repeats: parts of 11,025, 11,025 and 7,950 frames of a clip of 30,000
      // bring it back to 0.
      done_ = (done_ + SoundFile::Frames(part)) % file_.Length();
    }
    for (; !idle_.empty(); idle_.pop_back()) {
      // get() waits for the background read, so the file is free for Rewind and the next read. An
      // empty result stays in next_ and can be read again, so a clip set to repeat later still
      // goes on from here.
      if (next_.get().empty()) {
        if (!repeats) return;
        file_.Rewind();
        DecodeNext();
      }
      file_.Put(next_.get(), idle_.back());
      DecodeNext();
      alSourceQueueBuffers(source, 1, &idle_.back());
    }
  }
  bool HasMore() const { return idle_.size() < parts_.size(); }
  float Done() const { return file_.Seconds() * static_cast<float>(done_) / static_cast<float>(file_.Length()); }

 private:
  // In frames: a quarter of a second at 44,100 Hz.
  static constexpr std::int64_t kPart = 11'025;
  void DecodeNext() {
    next_ = std::async(std::launch::async, [this] { return file_.Read(kPart); });
  }
  SoundFile file_;
  std::array<ALuint, 4> parts_{};
  std::vector<ALuint> idle_;
  std::int64_t done_ = 0;
  std::shared_future<SoundFile::Samples> next_;  // last: its end waits for the thread that uses the file
};

Voice::Voice(const Sound& sound) {
  alGenSources(1, &id_);
  if (sound.Buffer())
    alSourcei(id_, AL_BUFFER, static_cast<ALint>(sound.Buffer()));
  else
    stream_ = std::make_unique<Stream>(sound.Path());
  alSourcei(id_, AL_SOURCE_RELATIVE, AL_TRUE);
  alSourcei(id_, AL_DIRECT_CHANNELS_SOFT, sound.IsStereo());
  alSourcef(id_, AL_MAX_GAIN, kMaxGain);
}
// The source goes before stream_, which is destroyed after this body: OpenAL does not delete
// buffers that a source still uses.
Voice::~Voice() { alDeleteSources(1, &id_); }

void Voice::Set(const Settings& s, bool repeats) {
  alSourcef(id_, AL_GAIN, s.gain);
  alSourcef(id_, AL_PITCH, std::max(s.pitch, kMinPitch));
  // A point on the half circle before the listener, at distance 1 whatever the pan: 0.6 gives a
  // depth of -0.8. Pan must lie within -1 and 1, or the root has no real value.
  alSource3f(id_, AL_POSITION, s.pan, 0, -std::sqrt(1 - s.pan * s.pan));
  // OpenAL would repeat just the queued parts; a stream repeats by rewinding its file in Feed.
  alSourcei(id_, AL_LOOPING, repeats && !stream_);
  if (!stream_) return;
  stream_->Feed(id_, repeats);
  // The steps may have paused for longer than was decoded.
  if (Get(id_, AL_SOURCE_STATE) == AL_STOPPED && stream_->HasMore()) Play();
}
void Voice::Play() { alSourcePlay(id_); }
void Voice::Pause() { alSourcePause(id_); }
bool Voice::IsOver() const {
  return Get(id_, AL_SOURCE_STATE) == AL_STOPPED &&
         (!stream_ || Get(id_, AL_BUFFERS_PROCESSED) == Get(id_, AL_BUFFERS_QUEUED));
}
float Voice::Time() const {
  float seconds = 0;
  alGetSourcef(id_, AL_SEC_OFFSET, &seconds);
  return stream_ ? stream_->Done() + seconds : seconds;
}

void Voice::FadeOut(std::unique_ptr<Voice> voice, float seconds) {
  // When full, the one that began to fade first is deleted at once.
  if (fading_.size() >= kMost) fading_.erase(fading_.begin());
  Fading fading{std::move(voice), 0, static_cast<int>(seconds * 60), 0};
  // Half a second is 30 steps, so left starts at 34. The first step sets 29/30 of the gain, the
  // 30th sets 0, and four silent steps follow before the voice is deleted.
  fading.left = fading.steps + kSilentSteps;
  if (fading.steps > 0)
    alGetSourcef(fading.voice->id_, AL_GAIN, &fading.gain);
  else
    alSourcef(fading.voice->id_, AL_GAIN, 0);
  fading_.push_back(std::move(fading));
}
void Voice::AdvanceFading() {
  for (auto& [voice, gain, steps, left] : fading_) {
    --left;
    if (steps > 0)
      alSourcef(voice->id_, AL_GAIN,
                gain * static_cast<float>(std::max(left - kSilentSteps, 0)) / static_cast<float>(steps));
  }
  std::erase_if(fading_, [](const Fading& fading) { return fading.left <= 0; });
}
