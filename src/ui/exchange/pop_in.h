#pragma once
#include "engine/animation/sequence.h"
#include "engine/scene/node.h"

// How a piece appears: it grows a little too large, and settles.
struct PopIn {
  float showDuration = 0.22f, returnDuration = 0.14f;
  float scaleMultiplier = 1.12f;
  REFLECT(PopIn, showDuration, returnDuration, scaleMultiplier)

  Sequence Play(Node& node) const {
    const auto grow = [&](float size, double duration, Ease ease) {
      return Tween::To<Vec2>([shown = Ref<Node>(&node)] { return shown->Scale(); },
                             [shown = Ref<Node>(&node)](Vec2 scale) { shown->SetScale(scale); }, {size, size}, duration,
                             ease);
    };
    node.SetScale({});
    Sequence sequence(node);
    sequence.Append(grow(scaleMultiplier, showDuration, Ease::linear)).Append(grow(1, returnDuration, Ease::sineInOut));
    sequence.Play();
    return sequence;
  }
};
