#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/audio/mixer.h"
#include "engine/audio/sound.h"

// Which of several variants is played: any of them; or the next one when the key comes again
// before `seriesPause` seconds have passed, so that coins climb a scale.
ENUM(SoundOrder, Random, Series)

struct SoundConfig {
  std::vector<Asset<Sound>> files;
  SoundOrder order = SoundOrder::Random;
  float seriesPause = 1;
  MixerGroup group = MixerGroup::Effects;
  float volume = 1;
  float pitchSpread = 0;  // 0.05 is up to 5 % slower or faster
  bool loop = false;
  REFLECT(SoundConfig, files, order, seriesPause, group, (volume, .min = 0, .max = 2),
          (pitchSpread, .min = 0, .max = 0.9), loop)
  std::string Problem() const { return files.empty() ? "a sound needs at least one file" : ""; }
};

// Everything that can be heard, by key.
struct SoundTable {
  std::map<std::string, SoundConfig> sounds;
  REFLECT(SoundTable, sounds)
};
