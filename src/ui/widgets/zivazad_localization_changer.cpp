/*
 * Writes one of two texts into the label on its node when enabled, by a flag of the remote config.
 */
#include "ui/widgets/zivazad_localization_changer.h"

#include "core/util/localization_manager.h"
#include "engine/scene/node.h"
#include "engine/scene/services.h"
#include "meta/rewards/zivazad_handler.h"

template struct Registered<ZivazadLocalizationChanger>;

// Keeps a pointer, not the flag's value, so each enabling reads the flag as it is then.
void ZivazadLocalizationChanger::Construct(Services& services) { remoteConfig_ = &services.Get<ZivazadRemoteConfig>(); }
void ZivazadLocalizationChanger::OnEnable() {
  if (auto* label = Get<Label>())
    label->SetText(LocalizationManager::GetTextByKey(remoteConfig_->IsZivazadVerseEnabled ? stringReferenceVerse
                                                                                          : stringReferenceDefault));
}
