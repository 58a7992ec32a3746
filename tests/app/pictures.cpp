/*
 * Draws the cameras and then the canvases over them at 568 by 320, and compares the menu and the
 * flight half a second after the kick with named pictures.
 */
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "tests/engine/render/picture.h"
#include "tests/support/whole_game.h"

namespace {
class PictureTest : public WholeGame {
 protected:
  PictureTest() { Screen::size = {568, 320}; }
  static Pixels Look() {
    return Drawn([](Painter& painter) {
      for (const Camera* camera : Camera::All()) camera->Draw(painter);
      Canvas::DrawAll(painter);
    });
  }
};

TEST_F(PictureTest, TheMenuAndAFlightLookAsTheyDid) {
  Open();
  ExpectPicture(Look(), "game-menu");
  Kick();
  StepFor(0.5);
  ExpectPicture(Look(), "game-flight");
}
}  // namespace
