// What changes the look of the visuals on its object, or of all below it.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

// A copy behind the visual of the same object, in one colour.
class Shadow : public ScreenPart {
  QORV_TYPE(Shadow, ScreenPart)
 public:
  Shadow() = default;
  Color GetColor() const { return m_color; }
  void SetColor(Color a_color);
  Vector2 Distance() const { return m_distance; }
  void SetDistance(Vector2 a_distance);

  // Where the copies lie.
  virtual std::vector<Vector2> Offsets() const { return {m_distance}; }

 protected:
  explicit Shadow(Color a_color) : m_color(a_color) {}
  void OnFieldWritten() override { MarkLooks(); }

 private:
  Color m_color{0, 0, 0, 0.5f};
  Vector2 m_distance{1, -1};
};

// Copies on all sides.
class Outline final : public Shadow {
  QORV_TYPE(Outline, Shadow)
 public:
  std::vector<Vector2> Offsets() const override;
};

// The dark line around heavy letters, without gaps at any width. With a foot they stand up like blocks.
class Rim final : public Shadow {
  QORV_TYPE(Rim, Shadow)
 public:
  Rim();
  std::vector<Vector2> Offsets() const override;
  // Letters are grown once for all; then a copy of them lies on the foot and one behind the text.
  float Width() const { return m_width; }
  std::vector<Vector2> OffsetsOfGrown() const;

 private:
  float m_width = 2;
  float m_foot = 0;  // so much lower it is drawn once more
};

// Holds for its object and all below it, together with the groups above.
class FadeGroup final : public ScreenPart {
  QORV_TYPE(FadeGroup, ScreenPart)
 public:
  float Opacity() const { return m_opacity; }
  void SetOpacity(float a_opacity);
  // Off: no control below it can be used.
  bool Interactive() const { return m_interactive; }
  void SetInteractive(bool a_interactive) { m_interactive = a_interactive; }
  // Off: fingers reach what lies behind it.
  bool BlocksHits() const { return m_blocksHits; }
  void SetBlocksHits(bool a_blocks);

 protected:
  void OnFieldWritten() override { MarkLooks(); }

 private:
  float m_opacity = 1;
  bool m_interactive = true;
  bool m_blocksHits = true;
};

// Cuts what is drawn and hit, on its object and below it, to its rectangle.
class ViewMask final : public ScreenPart {
  QORV_TYPE(ViewMask, ScreenPart)
 public:
  ViewMask() = default;

  // What stays in view where its object itself was moved, and how far it may reach beyond.
  void SetShift(Vector2 a_shift, Vector2 a_margin);
  Rect Area() const;

 private:
  Vector2 m_shift;
  Vector2 m_margin;
};

}  // namespace qorv
