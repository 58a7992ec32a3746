#pragma once
#include <atomic>
#include <memory>
#include <string>

#include "engine/assets/asset.h"

// A clip of the assets, mono or stereo. It is decoded in the background when somebody first wants
// to play it, or earlier when asked to prepare, and stays decoded. Music is too long for that: whoever
// plays it decodes it on the way.
class Sound : public std::enable_shared_from_this<Sound> {
 public:
  explicit Sound(const std::string& path);  // throws when there is no such file
  ~Sound();
  Sound(const Sound&) = delete;
  Sound& operator=(const Sound&) = delete;

  void Prepare();
  enum class State { Asleep, Decoding, Ready, Broken };
  State GetState() const { return state_; }

  const std::string& Path() const { return path_; }
  unsigned Buffer() const { return buffer_; }  // OpenAL's name of the samples, once ready; 0 when it is too long
  bool IsStereo() const { return stereo_; }

 private:
  void Decode();
  std::string path_;
  std::atomic<State> state_ = State::Asleep;
  unsigned buffer_ = 0;
  bool stereo_ = false;
};

template <>
struct AssetLoader<Sound> {
  static std::shared_ptr<Sound> Load(const std::string& path) { return std::make_shared<Sound>(path); }
};
