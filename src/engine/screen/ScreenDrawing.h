// What screens hand to the drawing: for each canvas, or part of one that lies between models, a list of triangles in
// canvas space, cut into runs that share a picture, a material and a clip rectangle. The window asks once a frame and
// keeps its own copy for as long as the change number stays the same. Nothing of it is made while nobody asks.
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
  Vector3 at;  // canvas units from the canvas's pivot
  Vector2 uv;  // in the run's picture; (0, 0) is its lower left corner
  Color32 color;
};

// One byte for each pixel: how much of it the letter covers. Rows go up, as those of textures do. A changed number
// means that the bytes, and perhaps the size, are new.
struct GlyphPicture {
  int width = 0;
  int height = 0;
  std::vector<uint8_t> pixels;
  uint32_t change = 0;
};

struct ScreenRun {
  const Texture* texture = nullptr;      // none: white
  const GlyphPicture* glyphs = nullptr;  // for texts, in place of the texture
  const Material* material = nullptr;    // none: the shared one of pictures or of texts
  bool clipped = false;
  Rect clip;  // canvas units
  uint32_t firstIndex = 0;
  uint32_t indexCount = 0;
};

// Without a camera and not in the world it is laid over everything; a world unit is then a display pixel.
struct ScreenDrawing {
  uint32_t id = 0;                 // the same in each frame
  const Camera* camera = nullptr;  // that draws it
  bool inWorld = false;            // drawn by all cameras that see its layer
  int layer = 0;
  Matrix4x4 toWorld;  // from canvas units
  int order = 0;
  std::vector<ScreenVertex> vertices;
  std::vector<uint32_t> indices;  // three for each triangle, in either sense of turning
  std::vector<ScreenRun> runs;    // back to front
  uint32_t change = 0;            // of the vertices, indices and runs
  // Laid over everything, the canvas has models drawn upon it: ids of the tops of their trees.
  std::vector<uint32_t> models;
  std::optional<Rect> modelClip;  // canvas units

  bool IsOverlaid() const { return !camera && !inWorld; }

  // All canvases that are shown now, back to front.
  static const std::vector<const ScreenDrawing*>& All();
};

}  // namespace qorv
