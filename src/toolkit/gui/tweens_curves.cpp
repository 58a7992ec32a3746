/*
 * Finds curves by name in a settings list, where "default" works without an entry, and tidies the
 * ends of a curve.
 */
#include "toolkit/gui/tweens_curves.h"

template struct RegisteredSettings<TweensCurves>;

namespace {
constexpr auto kDefault = "default";
}

bool TweensCurves::IsCurveExists(const std::string& id) const {
  return std::ranges::find(curves, id, &CurvesData::id) != curves.end();
}
// The list comes first, so an entry stored as "default" wins over the straight line.
std::optional<Curve> TweensCurves::GetCurve(const std::string& id) const {
  const auto found = std::ranges::find(curves, id, &CurvesData::id);
  if (found != curves.end()) return found->curve;
  return id == kDefault ? std::optional(Curve::Linear()) : std::nullopt;
}
// With "jump" and "jump_new" taken, another "jump" becomes "jump_new_new".
void TweensCurves::AddCurve(std::string id, const Curve& curve) {
  while (id == kDefault || IsCurveExists(id)) id += "_new";
  curves.push_back({std::move(id), curve});
}
std::vector<std::string> TweensCurves::IdList() const {
  std::vector<std::string> ids{kDefault};
  for (const auto& data : curves) ids.push_back(data.id);
  return ids;
}

// 0.37 in steps of 0.25 is 1.48 steps, so 1, which gives 0.25.
float RoundTo(float value, float step) { return std::nearbyint(value / step) * step; }
void RoundEdges(Curve& curve, float startTime, float endTime, float yStep) {
  if (curve.keys.size() < 2) return;
  auto &first = curve.keys.front(), &last = curve.keys.back();
  first.time = startTime;
  last.time = endTime;
  for (auto* key : {&first, &last}) key->value = RoundTo(key->value, yStep);
}
