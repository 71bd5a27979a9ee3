// Calculates which parts of each text and picture are visible on the display, and what covers the rest. Works without a
// window, from the drawing order and the opacity of each picture.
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
    int count = 0;  // in cells; the shorter side of the display has 720
    Vector2 low{1e9f, 1e9f};
    Vector2 high{-1e9f, -1e9f};

    void Add(Vector2 a_at);
    void Add(const Area& a_other);
    Rect Bounds() const { return Rect::FromCorners(low, high); }  // display pixels
  };
  // Without parts that are darkened by a screen overlay.
  std::map<Visual*, Area> seen;
  std::map<std::pair<Visual*, Visual*>, Area> covered;  // the part of the first visual that the second one covers
  std::map<Visual*, Rect> whole;                        // display pixels, including parts outside of the display

 private:
  using Triangle = std::array<Vector2, 3>;
  class OpacityMap;

  Vector2 At(size_t a_cell) const;
  void Measure(const Canvas& a_canvas, const CanvasContent::Entry& a_entry);
  Rect Clip(const Canvas& a_canvas, const CanvasContent::Entry& a_entry) const;
  Vector2 ToCell(const Canvas& a_canvas, Vector3 a_onCanvas) const;
  void Add(const Canvas& a_canvas, const CanvasContent::Entry& a_entry);
  void Paint(const Triangle& a_at, const Triangle& a_uv, const Rect& a_clip, const OpacityMap& a_opacities,
             float a_opacity);

  float m_cell;  // size in display pixels
  int m_width;
  int m_height;
  std::vector<Visual*> m_foremost;                  // topmost visual in each cell
  std::vector<std::pair<size_t, float>> m_painted;  // cells of the visual that is being added, with its opacity there
};

}  // namespace qorv
