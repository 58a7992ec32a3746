/*
 * Holds a plain announcement for its middle duration, between coming and going.
 */
#include "ui/announcers/announcer_updater.h"

Task<> BaseAnnounceUpdater::Update() { co_await Delay(view_->info.middleDuration); }
