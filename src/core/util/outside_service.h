#pragma once
#include <map>

#include "engine/reflect/enum.h"
#include "engine/time/waits.h"

ENUM(OutsideService, Identity, Consent, Analytics, Attribution, AppServices, SignIn, Rewards)
ENUM(OutsideMood, Agrees, Refuses, Fails, Hangs)

// What stands in on the desktop for the services outside the program. Each answers some steps after it
// was asked, in its present mood, which tests set.
namespace Outside {
inline std::map<OutsideService, OutsideMood> moods;

inline Task<bool> Ask(OutsideService service) {  // whether it agrees
  co_await NextFrame();
  const auto mood = moods[service];
  if (mood == OutsideMood::Fails) throw std::runtime_error(NameOf(service) + " has no answer");
  co_await Until([=] { return mood != OutsideMood::Hangs; });
  co_return mood == OutsideMood::Agrees;
}
}  // namespace Outside
