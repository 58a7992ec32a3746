#pragma once
#include "engine/animation/sequence.h"
#include "engine/scene/node.h"

// How a piece appears: it grows a little too large, and settles.
struct PopIn {
  float showDuration = 0.22f, returnDuration = 0.14f;
  float scaleMultiplier = 1.12f;
  REFLECT(PopIn, showDuration, returnDuration, scaleMultiplier)

  Sequence Play(Node& node) const {
    node.SetScale({});
    Sequence sequence(node);
    sequence.Append(Tween::ToScale(&node, {scaleMultiplier, scaleMultiplier}, showDuration))
        .Append(Tween::ToScale(&node, {1, 1}, returnDuration, Ease::sineInOut))
        .Play();
    return sequence;
  }
};
