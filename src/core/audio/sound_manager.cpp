#include "core/audio/sound_manager.h"

template struct Registered<SoundManager>;
