#pragma once
#include <optional>

#include "core/singletons/settings_singleton.h"
#include "engine/animation/curve.h"

// Curves under names, for tweens that are made in code.
struct TweensCurves : SettingsSingleton<TweensCurves> {
  struct CurvesData {
    std::string id = "<enter id>";
    Curve curve = Curve::Linear();
    REFLECT(CurvesData, id, curve)
  };
  std::vector<CurvesData> curves;
  REFLECT(TweensCurves, curves)

  bool IsCurveExists(const std::string& id) const;
  std::optional<Curve> GetCurve(const std::string& id) const;  // "default" is always there, a straight one
  void AddCurve(std::string id, const Curve& curve);           // a name that is taken gets "_new" behind it
  std::vector<std::string> IdList() const;                     // "default" first
};

float RoundTo(float value, float step);  // a half goes to the even multiple
// The first and the last key move to these times; their values become multiples of the step.
void RoundEdges(Curve& curve, float startTime, float endTime, float yStep);
