/*
 * Watches for the throw to pass the partner's distance, registers that once, and shows a marker
 * ahead of the penguin. Prepare sets the goal for a throw, Check tests it and creates the gate or
 * the balloons, and Update moves them. Clear removes the markers but leaves the goal to Prepare.
 */
#include "gameplay/level/partner_goal.h"

#include "core/util/localization_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/level.h"
#include "meta/rewards/zivazad_handler.h"

template struct Registered<PartnerMarker>;

void PartnerMarker::Init(int distance) {
  distanceLabel->SetText(LocalizationManager::GetTextWithNumber("ui.game.distance", distance));
}
void PartnerMarker::PenguinAt(float x) {
  // Flight goes to the left, so a larger x is still before the marker. isPassed_ is set only on
  // arrival, and the animation plays once.
  if (x > GetNode().WorldPosition().x || std::exchange(isPassed_, true)) return;
  if (skeleton->Play("pass", false)) skeleton->Queue("idle", true);
}

void PartnerGoal::Construct(Services& services) {
  handler_ = services.Find<ZivazadHandler>();
  distances_ = services.Find<ZivazadDistanceProvider>();
}
void PartnerGoal::Prepare() {
  distance_.reset();
  // A set distance_ implies a handler, which is why Check uses handler_ without a null check.
  if (handler_ && distances_ && handler_->IsEventRegistrationAvailable()) distance_ = distances_->Distance();
}
void PartnerGoal::Clear() {
  for (const auto& marker : {gate_, balloons_})
    if (marker) marker->GetNode().Destroy();
  gate_ = balloons_ = {};
}

void PartnerGoal::Check(Level& level) {
  if (!distance_ || level.Distance() <= static_cast<float>(*distance_) || !handler_->IsEventRegistrationAvailable())
    return;
  // Emptied at once, so one throw registers one event, even where no marker template exists.
  const int distance = *std::exchange(distance_, std::nullopt);
  handler_->RegisterEvent();
  Level::OnPartnerGoalReached.Raise(distance);

  const Rect view = CameraController::Instance()->View();
  const bool isInSky = level.IsFlyingInAirBillboardZone();
  const auto& from = isInSky ? _spaceZivazadTemplate : _zivazadTemplate;
  if (!from) return;
  auto& marker = isInSky ? balloons_ : gate_;
  marker = level.GetWorld().Instantiate(*from, level.GetNode()).Get<PartnerMarker>();
  marker->GetNode().SetWorldPosition(isInSky ? Vec2{view.min.x - 1000, view.Centre().y} : Vec2{view.min.x - 550, 0});
  marker->Init(distance);
  isFlyingDown_ = false;
  // Negative while the balloons are ahead: from -2200 the drift of 3000 a second brings them level
  // with the penguin in about 0.73 seconds.
  balloonsAhead_ = marker->GetNode().WorldPosition().x - level.CurrentFlyingCharacterPosition().x;
}

void PartnerGoal::Update(const Level& level, float deltaTime, Vec2 roadOffset) {
  const float penguin = level.CurrentFlyingCharacterPosition().x;
  if (gate_) {
    gate_->GetNode().SetWorldPosition(gate_->GetNode().WorldPosition() + roadOffset);
    gate_->PenguinAt(penguin);
  }
  if (balloons_) FollowPenguin(level, deltaTime);
}

// The balloons drift back past the penguin, stay near it on its way up, and sink with it.
void PartnerGoal::FollowPenguin(const Level& level, float deltaTime) {
  constexpr float kDrift = 50 * 60, kSteep = 350;  // units a second; degrees
  balloonsAhead_ += kDrift * deltaTime;
  const Vec2 penguin = level.CurrentFlyingCharacterPosition();
  const float angle = level.CurrentFlyingCharacter()->Angle();
  const float top = CameraController::Instance()->View().max.y + 500, height = balloons_->GetNode().WorldPosition().y;
  // Between 10 and 350 degrees the height stays as it is, unless isFlyingDown_ is set. Above 350
  // the aim moves from top to the penguin: 355 gives the middle.
  float target = height;
  if (angle > kSteep)
    target = Lerp(top, penguin.y, Clamp01((angle - kSteep) / (360 - kSteep)));
  else if (angle < 10)
    isFlyingDown_ = true;
  // Replaces the aim chosen above: 5 degrees gives a quarter of the way to top, 20 or more all of
  // it.
  if (isFlyingDown_) target = Lerp(height, top, Clamp01(angle / 20));
  balloons_->GetNode().SetWorldPosition({penguin.x + balloonsAhead_, Lerp(height, target, Clamp01(deltaTime * 5))});
}
