#include "engine/audio/mixer.h"

namespace {
constexpr float kSilence = -80;
std::map<MixerGroup, float> volumes;

float Factor(float decibels) { return decibels <= kSilence ? 0 : std::pow(10.f, decibels / 20); }
}  // namespace

float Mixer::Volume(MixerGroup group) {
  const auto found = volumes.find(group);
  return found == volumes.end() ? 0 : found->second;
}
void Mixer::SetVolume(MixerGroup group, float decibels) { volumes[group] = decibels; }
bool Mixer::SetVolume(std::string_view group, float decibels) {
  const auto named = ValueOf<MixerGroup>(group);
  if (named) SetVolume(*named, decibels);
  return named.has_value();
}
float Mixer::Gain(MixerGroup group) {
  const float master = Factor(Volume(MixerGroup::Master));
  return group == MixerGroup::Master ? master : master * Factor(Volume(group));
}
