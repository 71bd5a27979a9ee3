// Draws canvases. Each canvas has its own buffers, which are updated only when the canvas has changed. Runs with the
// same texture and material are drawn together, unless something between them overlaps them.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/screen/ScreenDrawing.h"
#include "engine/window/Copies.h"
#include "engine/window/Shaders.h"

namespace qorv {

class ScreenPainter {
 public:
  ScreenPainter(ShaderPrograms& a_programs, TextureCopies& a_textures)
      : m_programs(a_programs), m_textures(a_textures) {}

  void Draw(const ScreenDrawing& a_canvas, const Matrix4x4& a_worldToView);
  // Frees the buffers of canvases that were not drawn since the last call.
  void FreeUnused();

  int DrawCalls() const { return m_drawCalls; }  // since FreeUnused

  // Sets the vertex attributes of the bound vertex array for a buffer of ScreenVertex.
  static void DescribeVertices();

 private:
  struct Batch {
    ScreenRun run;         // the first run of the group
    bool repeats = false;  // the texture is repeated
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
  };
  struct Copy {
    GlArrays arrays;
    GlBuffer vertices;
    GlBuffer indices;
    std::vector<Batch> batches;
    uint32_t change = 0;
    bool isNew = true;
    bool isUsed = false;
  };

  static void Fill(Copy& a_copy, const ScreenDrawing& a_canvas);
  void DrawBatch(const Batch& a_batch, const Matrix4x4& a_toView);

  ShaderPrograms& m_programs;
  TextureCopies& m_textures;
  std::unordered_map<uint32_t, Copy> m_copies;  // by id of the drawing
  GLuint m_clamped = 0;
  int m_drawCalls = 0;
};

}  // namespace qorv
