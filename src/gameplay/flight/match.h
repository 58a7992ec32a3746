#pragma once
#include <span>

#include "core/types/background_type.h"
#include "engine/math/rect.h"
#include "engine/scene/event.h"

// All that the flight knows of the match around it. The match hands it down or tells it, and the flight
// asks for no more than a shake.

// What a throw teaches. Then the penguin flies gently, and the road offers what the lesson needs.
enum class Lesson { None, Hit, Dash, IdealHit };

// One step of the road. Everything that stands on it gets it, too.
struct RoadStep {
  float deltaTime = 0;
  float viewWay = 0;  // the way of the view along x
  Rect view;
  float leftEdge = 0;  // of the view, before it went that way
  Vec2 flyerPosition, flyerVelocity;
  std::span<const Vec2> flight;  // where the flyer will be, up to its next landing

  BackgroundType place{};
  float speed = 0;  // the share of the view's way that the road goes along
  float distance = 0;
  float distanceMultiplier = 1;  // distance for each unit of the way
  float plainDistance = 0;       // as if nothing had been upgraded

  // How far the road carries something until the flyer is at `x`, or meets what is now at `x`.
  float DriftUntil(float x) const { return (x - flyerPosition.x) * speed; }
  float DriftUntilMeeting(float x) const { return (flyerPosition.x - x) * speed / (1 - speed); }
};

// A result board that has landed on the road.
struct LandedBoard {
  float left = 0, right = 0;
  Rect view;  // where its landing is felt
};

// Level derives from it: above the flight they are Level::OnX.
struct FlightEvents {
  static inline Event<const LandedBoard&> OnBoardEndFalling;
  static inline Event<> OnBestScoreLineReached;
  static inline Event<float, float> OnShake;  // the flight's own: for so many seconds, within that radius
};
