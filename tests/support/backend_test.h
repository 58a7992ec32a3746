/*
 * Lets a test wait for a peer's real answer by stepping the world with short sleeps, for 2000
 * steps of at least 5 ms, so about ten seconds, before it gives up.
 */
#pragma once
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/support/grpc_peer.h"

// Steps a world while a peer answers in real time.
class BackendTest : public testing::Test {
 protected:
  bool StepUntil(const std::function<bool()>& isOver) {
    for (int i = 0; i < 2000 && !isOver(); ++i) {
      world_.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return isOver();
  }
  template <class T>
  T ResultOf(Task<T> task) {
    EXPECT_TRUE(StepUntil([&] { return task.Done(); }));
    // After a timeout the test has failed already, and T{} lets it go on.
    return task.Done() ? task.Result() : T{};
  }
  Services services_;
  World world_{services_};
};
