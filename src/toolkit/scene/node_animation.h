#pragma once
#include "engine/scene/node.h"

// Drives every emitter of particles and every skeleton of a node and below it at once; those switched off are left out.
void PlayFX(const Node& node);
void StopFX(const Node& node, bool cleanup);   // with `cleanup` the particles that fly are gone too
void ResetFX(const Node& node);                // plays all from the start
void SpeedFX(const Node& node, float speed);   // 2: twice as fast
void ResetAnimationToStart(const Node& node);  // the skeletons stand still in their first pose until they are played
