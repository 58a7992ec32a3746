/*
 * Explicitly instantiates Registered for CameraController; the class itself is in its header.
 */
#include "gameplay/level/camera_controller.h"

template struct Registered<CameraController>;
