#pragma once
#include <sndfile.hh>
#include <string>

// A clip of the assets, read piece by piece in the form that OpenAL takes.
class SoundFile {
 public:
  explicit SoundFile(const std::string& path);  // throws when it can't be played

  bool IsStereo() const { return file_.channels() == 2; }
  std::int64_t Length() const { return file_.frames(); }  // in frames: a sample for each channel
  float Seconds() const { return static_cast<float>(Length()) / static_cast<float>(file_.samplerate()); }

  static std::int64_t Frames(unsigned buffer);  // in an OpenAL buffer

  // Puts the next frames into an OpenAL buffer; answers how many there were.
  std::int64_t Fill(unsigned buffer, std::int64_t frames);
  void Rewind() { file_.seek(0, SEEK_SET); }

 private:
  SndfileHandle file_;
};
