// What of each text and picture is seen on the display, and what lies over the rest: worked out without a window, by
// the order of drawing and by how opaque each picture is at each place.
#pragma once

#include <array>
#include <map>
#include <utility>
#include <vector>

#include "engine/screen/CanvasContent.h"

namespace qorv {

class VisibleParts {
 public:
  VisibleParts();

  struct Area {
    int count = 0;  // cells; the shorter side of the display has 720
    Vector2 low{1e9f, 1e9f};
    Vector2 high{-1e9f, -1e9f};

    void Add(Vector2 a_at);
    void Add(const Area& a_other);
    Rect Bounds() const { return Rect::FromCorners(low, high); }  // display pixels
  };
  // What a shade darkens is not seen any more.
  std::map<Visual*, Area> seen;
  std::map<std::pair<Visual*, Visual*>, Area> covered;  // by the second one
  std::map<Visual*, Rect> whole;                        // display pixels, also of what lies beyond the edge

 private:
  using Triangle = std::array<Vector2, 3>;
  class Sheet;

  Vector2 At(size_t a_cell) const;
  void Measure(const Canvas& a_canvas, const CanvasContent::Entry& a_entry);
  Rect Clip(const Canvas& a_canvas, const CanvasContent::Entry& a_entry) const;
  Vector2 ToCell(const Canvas& a_canvas, Vector3 a_onCanvas) const;
  void Add(const Canvas& a_canvas, const CanvasContent::Entry& a_entry);
  void Paint(const Triangle& a_at, const Triangle& a_uv, const Rect& a_clip, const Sheet& a_sheet, float a_opacity);

  float m_cell;  // display pixels
  int m_width;
  int m_height;
  std::vector<Visual*> m_foremost;                  // in each cell
  std::vector<std::pair<size_t, float>> m_painted;  // cells of the one that is added, and how opaque it is there
};

}  // namespace qorv
