// The data for drawing screens. Each canvas, or each part of it between two models, has a list of triangles in canvas
// space. They are divided into runs with the same texture, material and clip rectangle. The window reads them once per
// frame and keeps a copy until `change` differs. Without a window, nothing is created.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/view/Color32.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Camera;
class Canvas;
class Material;
class Texture;

struct ScreenVertex {
  Vector3 at;  // canvas units from the pivot of the canvas
  Vector2 uv;  // in the texture of the run; (0, 0) is its lower left corner
  Color32 color;
};

// A picture with one byte per pixel, which is the opacity of the letter there. Starts with the lowest row, like
// textures.
struct GlyphPicture {
  int width = 0;
  int height = 0;
  std::vector<uint8_t> pixels;
  uint32_t change = 0;               // increases when pixels or the size change
  std::vector<uint32_t> rowChanges;  // value of `change` when each row last changed; empty if the pixels never change
};

struct ScreenRun {
  const Texture* texture = nullptr;      // null: white
  const GlyphPicture* glyphs = nullptr;  // used instead of the texture for text
  const Material* material = nullptr;    // null: the default material
  std::optional<Rect> clip;              // canvas units
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;

  bool LooksLike(const ScreenRun& a_other) const {
    return texture == a_other.texture && glyphs == a_other.glyphs && material == a_other.material &&
           clip == a_other.clip;
  }
};

// The triangles of a canvas. If it has no camera and is not in the world, it is drawn on top of everything, and a world
// unit is a display pixel.
struct ScreenDrawing {
  uint32_t id = 0;                 // stays the same between frames
  const Camera* camera = nullptr;  // the camera that draws the canvas; may be null
  bool inWorld = false;            // drawn by all cameras that show its layer
  int layer = 0;
  Matrix4x4 toWorld;  // from canvas units
  int order = 0;
  std::vector<ScreenVertex> vertices;
  std::vector<uint32_t> indices;  // three per triangle; the direction of rotation varies
  std::vector<ScreenRun> runs;    // back to front
  uint32_t change = 0;            // changes with the vertices, indices and runs
  // Models that are drawn on top of this canvas, by the ids of the roots of their trees. Only if IsOverlaid is true.
  std::vector<uint32_t> models;
  std::optional<Rect> modelClip;  // canvas units

  bool IsOverlaid() const { return !camera && !inWorld; }

  // Returns the drawings of all shown canvases, back to front.
  static const std::vector<const ScreenDrawing*>& All();
};

}  // namespace qorv
