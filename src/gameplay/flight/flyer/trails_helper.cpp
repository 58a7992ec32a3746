/*
 * Starts and stops particle trails, with current_ as the index of the one now playing. A request
 * finds its entry by type, has to match or beat the current priority, stops the current trail and
 * takes its place. Effects are made on first play and then reused. Types missing from the list are
 * ignored.
 */
#include "gameplay/flight/flyer/trails_helper.h"

void TrailInfo::PlayTrail() {
  if (!particleSystemHandler_)
    particleSystemHandler_ =
        ParticleSystemManager::Instance()->CreateSystem(trailName, isNeedLoop, parentTransform.Get());
  // Set even when no effect could be made, so IsActive tells what was asked for; the next play
  // tries to create it again.
  isActive_ = true;
  if (!particleSystemHandler_) return;
  particleSystemHandler_->GetNode().SetActive(true);
  particleSystemHandler_->Play(true);
}
void TrailInfo::StopPlayTrail(bool isNeedDisableTrailObject) {
  isActive_ = false;
  if (!particleSystemHandler_) return;
  particleSystemHandler_->Stop();
  if (canDisableTrail && isNeedDisableTrailObject) particleSystemHandler_->GetNode().SetActive(false);
}

void TrailsHelper::CreateTrails() {
  current_ = kNone;
  for (auto& trail : trails) {
    trail.PlayTrail();
    trail.StopPlayTrail(true);
  }
}
std::size_t TrailsHelper::Find(TrailType trailType) const {
  const auto found = std::ranges::find(trails, trailType, &TrailInfo::trailType);
  return found == trails.end() ? kNone : static_cast<std::size_t>(found - trails.begin());
}
bool TrailsHelper::IsTrailActive(TrailType trailType) const {
  const std::size_t index = Find(trailType);
  return index != kNone && trails[index].IsActive();
}
void TrailsHelper::PlayTrail(TrailType trailType, bool isNeedDisableCurrentTrailObject) {
  const std::size_t next = Find(trailType);
  if (next == kNone) return;
  if (current_ != kNone) {
    // Equal priority passes, so playing the current trail again stops and restarts it.
    if (trails[next].priority < trails[current_].priority) return;
    if (trails[current_].IsActive()) trails[current_].StopPlayTrail(isNeedDisableCurrentTrailObject);
  }
  current_ = next;
  trails[next].PlayTrail();
}
void TrailsHelper::StopPlayTrail(TrailType trailType, bool isNeedDisableTrailObject) {
  const std::size_t index = Find(trailType);
  if (index == kNone) return;
  if (trails[index].IsActive()) trails[index].StopPlayTrail(isNeedDisableTrailObject);
  // Stopping some other trail leaves the current one, and its priority, in force.
  if (current_ == index) current_ = kNone;
}
void TrailsHelper::StopPlayCurrentActiveTrail(bool isNeedDisableTrailObject) {
  if (current_ != kNone) StopPlayTrail(trails[current_].trailType, isNeedDisableTrailObject);
}
