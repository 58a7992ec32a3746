#pragma once
#include <string_view>

#include "engine/reflect/enum.h"

// What sounds are grouped into. Master holds the others.
ENUM(MixerGroup, Master, Music, Effects, Ui)

// The volume of each group, in decibels: 0 leaves it as it is, -6 is half, -80 and less is silence.
namespace Mixer {
float Volume(MixerGroup group);
void SetVolume(MixerGroup group, float decibels, float seconds = 0);  // glides there in so long
bool SetVolume(std::string_view group, float decibels);  // false, and nothing changes, when there is none of that name
float Gain(MixerGroup group);                            // the factor for its sounds now, master included
void Advance(float seconds);
}  // namespace Mixer
