// Arranges all rectangles that have changed, once per frame and again after the end-of-frame routines. First, widths
// are measured from the leaves up and set from the root down, then heights. Unchanged rectangles are skipped.
#pragma once

#include <cstdint>

namespace qorv {

class ScreenRect;
enum class Axis;

class Layout {
 public:
  // Arranges the rectangle in the next layout step, together with the groups above that depend on it.
  static void MarkForRebuild(ScreenRect& a_rect) { Mark(a_rect, All); }
  // Arranges the rectangle immediately, including all pending changes above and below it.
  static void RebuildNow(ScreenRect& a_rect);
  // Processes all pending changes.
  static void Run();

 private:
  friend class LayoutGroup;
  friend class ScreenPart;
  friend class ScreenRect;

  // The pending work for a rectangle or the objects below it. Flags of ScreenRect::m_work.
  enum Work : uint8_t {
    MeasureWidth = 1,
    MeasureHeight = 2,
    ArrangeWidth = 4,
    ArrangeHeight = 8,
    All = MeasureWidth | MeasureHeight | ArrangeWidth | ArrangeHeight,
    Listed = 16,  // in the list of changed children of the layout group above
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
