#pragma once
#include <sndfile.hh>
#include <string>
#include <vector>

// A clip of the assets, read piece by piece in the form that OpenAL takes.
class SoundFile {
 public:
  explicit SoundFile(const std::string& path);  // throws when it can't be played

  bool IsStereo() const { return file_.channels() == 2; }
  std::int64_t Length() const { return file_.frames(); }  // in frames: a sample for each channel
  float Seconds() const { return static_cast<float>(Length()) / static_cast<float>(file_.samplerate()); }

  static std::int64_t Frames(unsigned buffer);  // in an OpenAL buffer

  using Samples = std::vector<std::int16_t>;  // of both channels in turns
  Samples Read(std::int64_t frames);          // the next ones; fewer at the end
  void Put(const Samples& samples, unsigned buffer) const;
  void Rewind() { file_.seek(0, SEEK_SET); }

 private:
  SndfileHandle file_;
};
