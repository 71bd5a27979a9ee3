// Draws a frame: for each camera the objects and canvases that it shows, then the canvases without a camera, then the
// debug panels.
#pragma once

#include "engine/view/PictureFile.h"
#include "engine/window/ScreenPainter.h"
#include "engine/window/WorldPainter.h"

namespace qorv {

class Painter {
 public:
  Painter();

  // Copies the data of textures and meshes that is about to be freed (DroppedCopies), and frees the copies of those
  // that were destroyed. Called in every frame, even if it is not drawn.
  void UpdateCopies();
  // Draws into a framebuffer of its own, which can be read even if other windows cover this one.
  void Draw(int a_width, int a_height);
  // Copies the framebuffer to the window.
  void Show();
  PixelRows Screenshot();
  int DrawCalls() const { return m_drawCalls; }
  size_t Copies() const { return m_textures.Count() + m_meshes.Count(); }

 private:
  void Draw(const Camera& a_camera);
  void DrawLines(const Camera& a_camera);

  ShaderPrograms m_programs;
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
