#include "engine/render/painter.h"

void Painter::Fill(const Rect& rect, Color color) {
  const Vertex corners[] = {{rect.min, color, {}},
                            {{rect.max.x, rect.min.y}, color, {}},
                            {rect.max, color, {}},
                            {{rect.min.x, rect.max.y}, color, {}}};
  static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
  Mesh(nullptr, corners, kIndices);
}
