// Lays out what changed, once a frame and again after its end-of-frame routines: widths are asked for from the leaves
// up and set from the top down, then heights likewise. What did not change costs nothing.
#pragma once

#include <cstdint>

namespace qorv {

class ScreenRect;
enum class Axis;

class Layout {
 public:
  // At the next layout step; with the groups above that may move because of it.
  static void MarkForRebuild(ScreenRect& a_rect) { Mark(a_rect, All); }
  // At once, with all that is marked above or below the rectangle.
  static void RebuildNow(ScreenRect& a_rect);
  // Everything that is marked.
  static void Run();

 private:
  friend class LayoutGroup;
  friend class ScreenPart;
  friend class ScreenRect;

  // What is to be done for a rectangle or for somebody below it. Bits of ScreenRect::m_work.
  enum Work : uint8_t {
    MeasureWidth = 1,
    MeasureHeight = 2,
    ArrangeWidth = 4,
    ArrangeHeight = 8,
    All = MeasureWidth | MeasureHeight | ArrangeWidth | ArrangeHeight,
    Listed = 16,  // the group above knows
    Queued = 32,
  };
  static uint8_t Measuring(Axis a_axis);
  static uint8_t Arranging(Axis a_axis);

  static void Mark(ScreenRect& a_rect, uint8_t a_work);
  static void Queue(ScreenRect& a_top);
  static void Rebuild(ScreenRect& a_top);
  static void Measure(ScreenRect& a_rect, Axis a_axis);
  static void FitAlong(ScreenRect& a_rect, Axis a_axis);
  static void Arrange(ScreenRect& a_rect, Axis a_axis);
};

}  // namespace qorv
