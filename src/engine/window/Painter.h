// Draws one frame: for each camera what it sees, then the canvases, then the debug panels.
#pragma once

#include "engine/view/PictureFile.h"
#include "engine/window/ScreenPainter.h"
#include "engine/window/WorldPainter.h"

namespace qorv {

class Painter {
 public:
  Painter();

  // In each frame, drawn or not: copies of what gave up its own.
  void TakeDropped();
  // Into a picture of its own, so that it can be read back whatever covers the window.
  void Draw(int a_width, int a_height);
  // The picture into the window.
  void Show();
  PixelRows Shot();
  int DrawCalls() const { return m_drawCalls; }

 private:
  void Draw(const Camera& a_camera);
  void DrawLines(const Camera& a_camera);

  Programs m_programs;
  TextureCopies m_textures;
  MeshCopies m_meshes;
  WorldPainter m_world{m_programs, m_textures, m_meshes};
  ScreenPainter m_screens{m_programs, m_textures};
  GlTarget m_target;
  GlArrays m_lineArrays;
  GlBuffer m_lineVertices;
  int m_drawCalls = 0;
};

}  // namespace qorv
