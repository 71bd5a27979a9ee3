#include "engine/screen/Effects.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Shadow) {
  type.Namespace("Engine");
  type.Add("color", &Self::m_color).Then<&ScreenPart::FieldWasWritten>();
  type.Add("distance", &Self::m_distance).Then<&ScreenPart::FieldWasWritten>();
}
QORV_DESCRIBE(Outline) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(Rim) {
  type.Namespace("Engine");
  type.Add("width", &Self::m_width).Then<&ScreenPart::FieldWasWritten>();
  type.Add("foot", &Self::m_foot).Then<&ScreenPart::FieldWasWritten>();
}
QORV_DESCRIBE(FadeGroup) {
  type.Namespace("Engine");
  type.Add("opacity", &Self::m_opacity).Then<&ScreenPart::FieldWasWritten>();
  type.Add("interactive", &Self::m_interactive);
  type.Add("blocksHits", &Self::m_blocksHits).Then<&ScreenPart::FieldWasWritten>();
}
QORV_DESCRIBE(ViewMask) {
  type.Namespace("Engine");
}

void Shadow::SetColor(Color a_color) {
  if (m_color == a_color) return;
  m_color = a_color;
  MarkLooks();
}

void Shadow::SetDistance(Vector2 a_distance) {
  if (m_distance == a_distance) return;
  m_distance = a_distance;
  MarkLooks();
}

std::vector<Vector2> Outline::Offsets() const {
  const Vector2 distance = Distance();
  return {distance, {distance.x, -distance.y}, {-distance.x, distance.y}, -distance};
}

Rim::Rim() : Shadow(Color{0.17f, 0.11f, 0.24f, 1}) {}

std::vector<Vector2> Rim::Offsets() const {
  constexpr float c_slant = 0.7f;
  std::vector<Vector2> offsets;
  for (const float lower : {m_foot, 0.0f}) {
    for (const Vector2 side : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1), Vector2(c_slant, c_slant),
                               Vector2(c_slant, -c_slant), Vector2(-c_slant, c_slant), Vector2(-c_slant, -c_slant)}) {
      offsets.push_back(side * m_width - Vector2(0, lower));
    }
    if (m_foot <= 0) break;
  }
  return offsets;
}

std::vector<Vector2> Rim::OffsetsOfGrown() const {
  if (m_foot > 0) return {{0, -m_foot}, {}};
  return {{}};
}

void ViewMask::SetShift(Vector2 a_shift, Vector2 a_margin) {
  if (m_shift == a_shift && m_margin == a_margin) return;
  m_shift = a_shift;
  m_margin = a_margin;
  MarkLooks();
}

Rect ViewMask::Area() const {
  const Rect area = Place().Area();
  return Rect::FromCorners(area.Min() + m_shift - m_margin, area.Max() + m_shift + m_margin);
}

void FadeGroup::SetOpacity(float a_opacity) {
  if (m_opacity == a_opacity) return;
  m_opacity = a_opacity;
  MarkLooks();
}

void FadeGroup::SetBlocksHits(bool a_blocks) {
  if (m_blocksHits == a_blocks) return;
  m_blocksHits = a_blocks;
  MarkLooks();
}

}  // namespace qorv
