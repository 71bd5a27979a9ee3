/*
 * Finds out which visual is foremost at each place by painting all canvas content into a grid of
 * cells. The constructor sizes the grid and adds the entries in the order of
 * CanvasContent::AllEntries, where a later one lies over an earlier one. Add splits each visual
 * into triangles, Paint collects the cells they fill, and Add then updates the foremost visual of
 * those cells and notes what was covered. Only after the last entry is the grid summed up into the
 * visible area of each visual.
 */
#include "driver/screens/VisibleParts.h"

#include <algorithm>
#include <cmath>

#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/view/Camera.h"
#include "engine/view/Texture.h"

namespace qorv {

namespace {

constexpr float c_leastOpacity = 0.1f;
// Between the two limits a visual is painted, but it does not become the foremost one.
constexpr float c_opaque = 0.75f;

}  // namespace

// The opacity of a visual at each place. Texts count as opaque boxes.
class VisibleParts::OpacityMap {
 public:
  explicit OpacityMap(const CanvasContent::Entry& a_entry)
      : m_texture(a_entry.DrawnTexture()), m_isText(As<Label>(a_entry.visual)) {}

  bool IsPlainColor() const { return !m_texture && !m_isText; }
  // Reads the nearest pixel without blending. The clamp is needed because a coordinate of 1 would
  // give a column or row just past the end.
  float Opacity(Vector2 a_uv) const {
    if (!m_texture) return 1;
    const std::vector<Color32>& pixels = m_texture->PixelsToDraw();
    if (pixels.empty()) return 0;  // a camera draws into this texture
    const int x =
        std::clamp(static_cast<int>(a_uv.x * static_cast<float>(m_texture->Width())), 0, m_texture->Width() - 1);
    const int y =
        std::clamp(static_cast<int>(a_uv.y * static_cast<float>(m_texture->Height())), 0, m_texture->Height() - 1);
    return static_cast<float>(pixels[static_cast<size_t>(y * m_texture->Width() + x)].a) / 255;
  }

 private:
  const Texture* m_texture;
  bool m_isText;
};

void VisibleParts::Area::Add(Vector2 a_at) {
  ++count;
  low = {std::min(low.x, a_at.x), std::min(low.y, a_at.y)};
  high = {std::max(high.x, a_at.x), std::max(high.y, a_at.y)};
}

// Adding the two corners extends the bounds but also counts them as two places, so the count is
// set afterwards. Areas of 3 and 5 places give 8.
void VisibleParts::Area::Add(const Area& a_other) {
  const int both = count + a_other.count;
  Add(a_other.low);
  Add(a_other.high);
  count = both;
}

// The shorter side of the display gets 720 cells: 2160 x 1080 pixels give cells of 1.5 pixels and
// a grid of 1440 x 720. The other members are computed from `m_cell`, which therefore has to be
// declared before them.
VisibleParts::VisibleParts()
    : m_cell(static_cast<float>(std::min(Display::Width(), Display::Height())) / 720),
      m_width(static_cast<int>(static_cast<float>(Display::Width()) / m_cell)),
      m_height(static_cast<int>(static_cast<float>(Display::Height()) / m_cell)),
      m_foremost(static_cast<size_t>(m_width * m_height)) {
  for (const auto& [canvas, entry] : CanvasContent::AllEntries()) Add(*canvas, entry);
  for (size_t i = 0; i < m_foremost.size(); ++i) {
    if (m_foremost[i]) seen[m_foremost[i]].Add(At(i));
  }
}

// Returns the centre of a cell in pixels. With a width of 1440 and cells of 1.5 pixels, cell 1441
// is column 1 of row 1, at (2.25, 2.25).
Vector2 VisibleParts::At(size_t a_cell) const {
  const int cell = static_cast<int>(a_cell);
  return Vector2(static_cast<float>(cell % m_width) + 0.5f, static_cast<float>(cell / m_width) + 0.5f) * m_cell;
}

// Without a camera, the world position of a canvas is already in display pixels. The result is in
// cells and keeps its fraction.
Vector2 VisibleParts::ToCell(const Canvas& a_canvas, Vector3 a_onCanvas) const {
  const Vector3 world = a_canvas.Owner().LocalToWorld().Point(a_onCanvas);
  const Camera* camera = a_canvas.GetCamera();
  return (camera ? camera->WorldToPixel(world) : world).XY() * (1 / m_cell);
}

// Records the full extent in pixels, regardless of opacity, of covering and of the display's
// edges. Vertices outside the clip are pulled to its border, and a visual without vertices gets no
// entry.
void VisibleParts::Measure(const Canvas& a_canvas, const CanvasContent::Entry& a_entry) {
  Area area;
  for (const ScreenVertex& vertex : a_entry.visual->Vertices()) {
    Vector2 at = a_entry.toCanvas.Point(vertex.at).XY();
    if (const auto& clip = a_entry.clip) {
      at = {std::clamp(at.x, clip->Min().x, clip->Max().x), std::clamp(at.y, clip->Min().y, clip->Max().y)};
    }
    area.Add(ToCell(a_canvas, Vector3(at)) * m_cell);
  }
  if (area.count > 0) whole[a_entry.visual] = area.Bounds();
}

// Cuts the clip down to the grid, in cells. Paint limits its loops by this rectangle and does not
// check its cell indices itself.
Rect VisibleParts::Clip(const Canvas& a_canvas, const CanvasContent::Entry& a_entry) const {
  const Vector2 display(static_cast<float>(m_width), static_cast<float>(m_height));
  if (!a_entry.clip) return Rect::FromCorners({}, display);
  const Vector2 low = ToCell(a_canvas, Vector3(a_entry.clip->Min()));
  const Vector2 high = ToCell(a_canvas, Vector3(a_entry.clip->Max()));
  return Rect::FromCorners({std::max(low.x, 0.0f), std::max(low.y, 0.0f)},
                           {std::min(high.x, display.x), std::min(high.y, display.y)});
}

void VisibleParts::Add(const Canvas& a_canvas, const CanvasContent::Entry& a_entry) {
  Visual& visual = *a_entry.visual;
  const OpacityMap opacities(a_entry);
  const Rect clip = Clip(a_canvas, a_entry);
  Measure(a_canvas, a_entry);
  const std::vector<ScreenVertex>& vertices = visual.Vertices();
  // The cells are first collected for the whole visual, because its share of the display has to be
  // known before any cell is changed.
  m_painted.clear();
  for (size_t i = 0; i + 3 < vertices.size(); i += 4) {
    // Four vertices form a quad, and the colour of its first corner stands for all of it.
    const float opacity = a_entry.opacity * visual.Opacity() * static_cast<float>(vertices[i].color.a) / 255;
    if (!(opacity > c_leastOpacity)) continue;
    const auto at = [&](size_t a_corner) {
      return ToCell(a_canvas, a_entry.toCanvas.Point(vertices[i + a_corner].at));
    };
    const auto uv = [&](size_t a_corner) { return vertices[i + a_corner].uv; };
    // Splits the quad into the triangles 0-1-2 and 0-2-3.
    for (const size_t k : {1u, 2u})
      Paint({at(0), at(k), at(k + 1)}, {uv(0), uv(k), uv(k + 1)}, clip, opacities, opacity);
  }
  constexpr float c_all = 0.97f;
  const bool coversAll = static_cast<float>(m_painted.size()) > c_all * static_cast<float>(m_foremost.size());
  for (const auto& [cell, opacity] : m_painted) {
    Visual*& foremost = m_foremost[cell];
    // A visual over more than 97% of the cells acts as a new background: it clears what lies
    // behind without reporting it as covered. A translucent plain colour does the same in its own
    // cells, such as a veil at 0.5, whereas a picture at 0.5 leaves the foremost visual in place.
    if (coversAll || (opacity < c_opaque && opacities.IsPlainColor())) {
      foremost = nullptr;
    } else if (opacity >= c_opaque) {
      // The quads of one visual may overlap, which is not covering. The key names the hidden
      // visual first and then the one over it.
      if (foremost && foremost != &visual) covered[{foremost, &visual}].Add(At(cell));
      foremost = &visual;
    }
  }
}

void VisibleParts::Paint(const Triangle& a_at, const Triangle& a_uv, const Rect& a_clip, const OpacityMap& a_opacities,
                         float a_opacity) {
  const Vector2 one = a_at[1] - a_at[0];
  const Vector2 other = a_at[2] - a_at[0];
  // Twice the signed area. Its sign also appears in the numerators of `s` and `t`, so the
  // triangle's winding does not matter. A triangle without area is left out, as it would divide by
  // almost zero.
  const float area = one.x * other.y - one.y * other.x;
  if (std::abs(area) < 1e-6f) return;
  const auto [left, right] = std::minmax({a_at[0].x, a_at[1].x, a_at[2].x});
  const auto [low, high] = std::minmax({a_at[0].y, a_at[1].y, a_at[2].y});
  // The added 1 makes the end exclusive: a triangle from 3.2 to 5.6 tests columns 3 to 5.
  const int endX = static_cast<int>(std::min(right + 1, a_clip.Max().x));
  const int endY = static_cast<int>(std::min(high + 1, a_clip.Max().y));
  for (int y = static_cast<int>(std::max(low, a_clip.y)); y < endY; ++y) {
    for (int x = static_cast<int>(std::max(left, a_clip.x)); x < endX; ++x) {
      const Vector2 at = Vector2(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) - a_at[0];
      // `s` and `t` tell how far the cell's centre lies along the two edges from the first corner.
      // Halfway along `one` they are 0.5 and 0; the same weights then blend the texture
      // coordinates.
      const float s = (at.x * other.y - at.y * other.x) / area;
      const float t = (one.x * at.y - one.y * at.x) / area;
      if (s < 0 || t < 0 || s + t > 1) continue;
      const Vector2 uv = a_uv[0] + (a_uv[1] - a_uv[0]) * s + (a_uv[2] - a_uv[0]) * t;
      const float opacity = a_opacity * a_opacities.Opacity(uv);
      // Transparent pixels leave their cells unpainted, so a round icon does not cover what shows
      // at its corners.
      if (opacity > c_leastOpacity) m_painted.emplace_back(static_cast<size_t>(y * m_width + x), opacity);
    }
  }
}

}  // namespace qorv
