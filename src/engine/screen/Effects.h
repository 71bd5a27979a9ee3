// Components that change the look of the visuals on their object, or of all visuals below it.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

// Draws a copy in a single colour behind the visual on the same object.
class Shadow : public ScreenPart {
  QORV_TYPE(Shadow, ScreenPart)
 public:
  Shadow() = default;
  Color GetColor() const { return m_color; }
  void SetColor(Color a_color);
  Vector2 Distance() const { return m_distance; }
  void SetDistance(Vector2 a_distance);

  // The positions of the copies.
  virtual std::vector<Vector2> Offsets() const { return {m_distance}; }

 protected:
  explicit Shadow(Color a_color) : m_color(a_color) {}
  void OnFieldWritten() override { MarkLooks(); }

 private:
  Color m_color{0, 0, 0, 0.5f};
  Vector2 m_distance{1, -1};
};

// Draws copies on all four diagonals.
class Outline final : public Shadow {
  QORV_TYPE(Outline, Shadow)
 public:
  std::vector<Vector2> Offsets() const override;
};

// A dark outline for large text, without gaps at any width. With a foot, the letters look like blocks.
class Rim final : public Shadow {
  QORV_TYPE(Rim, Shadow)
 public:
  Rim();
  std::vector<Vector2> Offsets() const override;
  // For visuals that can draw enlarged letters (Visual::DrawRim). These need only one copy, and a second one for the
  // foot.
  float Width() const { return m_width; }
  std::vector<Vector2> OffsetsOfGrown() const;

 private:
  float m_width = 2;
  float m_foot = 0;  // height of the foot in canvas units; 0: none
};

// Fades its object and all objects below it. Groups above it apply as well.
class FadeGroup final : public ScreenPart {
  QORV_TYPE(FadeGroup, ScreenPart)
 public:
  float Opacity() const { return m_opacity; }
  void SetOpacity(float a_opacity);
  // If false, no control below the group can be used.
  bool Interactive() const { return m_interactive; }
  void SetInteractive(bool a_interactive) { m_interactive = a_interactive; }
  // If false, pointer events pass through to the objects behind it.
  bool BlocksHits() const { return m_blocksHits; }
  void SetBlocksHits(bool a_blocks);

 protected:
  void OnFieldWritten() override { MarkLooks(); }

 private:
  float m_opacity = 1;
  bool m_interactive = true;
  bool m_blocksHits = true;
};

// Clips drawing and hit tests of its object and everything below it to its rectangle.
class ViewMask final : public ScreenPart {
  QORV_TYPE(ViewMask, ScreenPart)
 public:
  ViewMask() = default;

  // Moves the visible area relative to the rectangle by a_shift and enlarges it by a_margin on all sides.
  void SetShift(Vector2 a_shift, Vector2 a_margin);
  Rect Area() const;

 private:
  Vector2 m_shift;
  Vector2 m_margin;
};

}  // namespace qorv
