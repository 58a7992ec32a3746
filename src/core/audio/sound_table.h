#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"

// Which of several variants is played: any of them; or the next one when the key comes again
// before `seriesPause` seconds have passed, so that coins climb a scale.
ENUM(SoundOrder, Random, Series)

struct SoundConfig {
  std::vector<Asset<Sound>> files;
  SoundOrder order = SoundOrder::Random;
  float seriesPause = 1;
  bool shouldUsePreload = false;  // the first file is decoded when the game starts
  MixerGroup group = MixerGroup::Effects;
  float volume = 1, pitch = 1;
  float pitchSpread = 0;  // 0.05 is up to 5 % slower or faster
  bool loop = false;
  // As of AudioSource; they matter where the sound has a place.
  int priority = 128;
  float stereoPan = 0, spatialBlend = 0, dopplerLevel = 1, spread = 0;
  RolloffMode rolloffMode = RolloffMode::Logarithmic;
  float minDistance = 1, maxDistance = 500;
  REFLECT(SoundConfig, files, order, seriesPause, shouldUsePreload, group, (volume, .min = 0, .max = 2),
          (pitch, .min = 0.1, .max = 3), (pitchSpread, .min = 0, .max = 0.9), loop, (priority, .min = 0, .max = 256),
          (stereoPan, .min = -1, .max = 1), (spatialBlend, .min = 0, .max = 1), (dopplerLevel, .min = 0, .max = 5),
          (spread, .min = 0, .max = 360), rolloffMode, minDistance, maxDistance)
  std::string Problem() const { return files.empty() ? "a sound needs at least one file" : ""; }
};

// Everything that can be heard, by key.
struct SoundTable {
  std::map<std::string, SoundConfig> sounds;
  REFLECT(SoundTable, sounds)
};
