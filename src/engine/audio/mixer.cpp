/*
 * Keeps a fader for each group in use, whose factor Gain multiplies into the sounds.
 */
#include "engine/audio/mixer.h"

namespace {
constexpr float kSilence = -80;
// -6 gives 10^-0.3, about 0.5.
float Factor(float decibels) { return decibels <= kSilence ? 0 : std::pow(10.f, decibels / 20); }

struct Fader {
  float decibels = 0, factor = 1;
  float seconds = 0;  // left of the way to `decibels`
};
std::map<MixerGroup, Fader> faders;
}  // namespace

float Mixer::Volume(MixerGroup group) {
  const auto found = faders.find(group);
  // The target, even while the factor still glides towards it.
  return found == faders.end() ? 0 : found->second.decibels;
}
void Mixer::SetVolume(MixerGroup group, float decibels, float seconds) {
  Fader& fader = faders[group];
  fader.decibels = decibels;
  fader.seconds = seconds;
  if (seconds <= 0) fader.factor = Factor(decibels);
}
bool Mixer::SetVolume(std::string_view group, float decibels) {
  const auto named = ValueOf<MixerGroup>(group);
  if (named) SetVolume(*named, decibels);
  return named.has_value();
}
float Mixer::Gain(MixerGroup group) {
  const float master = faders[MixerGroup::Master].factor;
  return group == MixerGroup::Master ? master : master * faders[group].factor;
}
void Mixer::Advance(float seconds) {
  for (auto& [group, fader] : faders) {
    if (fader.seconds <= 0) continue;
    // Covers the step's share of the time left, which makes an even glide: from 1 to 0 with two
    // steps left, first half of the way to 0.5, then all of the rest.
    fader.factor = std::lerp(fader.factor, Factor(fader.decibels), std::min(1.f, seconds / fader.seconds));
    fader.seconds -= seconds;
  }
}
