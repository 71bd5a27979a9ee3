#include "engine/window/Painter.h"

#include <algorithm>
#include <tuple>

#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/view/Camera.h"
#include "engine/view/DroppedCopies.h"

namespace qorv {

// Until there are canvases.
[[gnu::weak]] const std::vector<const ScreenDrawing*>& ScreenDrawing::All() {
  static const std::vector<const ScreenDrawing*> none;
  return none;
}

namespace {

// From display pixels to the cube from -1 to 1. Canvases have no depth of their own.
Matrix4x4 PixelsToView(int a_width, int a_height) {
  Matrix4x4 matrix;
  matrix(0, 0) = 2 / static_cast<float>(a_width);
  matrix(1, 1) = 2 / static_cast<float>(a_height);
  matrix(2, 2) = 0;
  matrix(0, 3) = matrix(1, 3) = -1;
  return matrix;
}

std::vector<Camera*> InOrder(std::vector<Camera*> a_cameras) {
  std::ranges::stable_sort(a_cameras, {},
                           [](const Camera* a_camera) { return std::tuple(!a_camera->Target(), a_camera->order); });
  return a_cameras;
}

}  // namespace

Painter::Painter() {
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

void Painter::Draw(int a_width, int a_height) {
  TakeDropped();
  m_textures.FreeUnused();
  m_meshes.FreeUnused();
  m_screens.FreeUnused();

  m_target.SetSize(a_width, a_height);
  m_target.Bind();
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  m_world.Gather();
  for (const Camera* camera : InOrder(Camera::All())) Draw(*camera);

  m_target.Bind();
  const Matrix4x4 pixelsToView = PixelsToView(a_width, a_height);
  for (const ScreenDrawing* canvas : ScreenDrawing::All()) {
    if (!canvas->camera) m_screens.Draw(*canvas, pixelsToView);
  }
  m_screens.Draw(DebugPanel::Draw(), pixelsToView);
  m_target.Finish();
  m_drawCalls = m_world.DrawCalls() + m_screens.DrawCalls();
}

void Painter::TakeDropped() {
  for (const Ref<Texture>& texture : DroppedCopies::Textures()) {
    if (texture) m_textures.Refresh(*texture);
  }
  for (const Ref<Mesh>& mesh : DroppedCopies::Meshes()) {
    if (mesh) m_meshes.Find(*mesh);
  }
}

void Painter::Draw(const Camera& a_camera) {
  GlTarget& target = a_camera.Target() ? m_textures.Target(*a_camera.Target()) : m_target;
  target.Bind();
  const Color color = a_camera.background;
  glClearColor(color.r, color.g, color.b, a_camera.Target() ? color.a : 1);
  glClear(GL_DEPTH_BUFFER_BIT | (a_camera.clears ? GL_COLOR_BUFFER_BIT : 0));

  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  m_world.Draw(a_camera);
  DrawLines(a_camera);
  for (const ScreenDrawing* canvas : ScreenDrawing::All()) {
    if (canvas->camera == &a_camera) m_screens.Draw(*canvas, a_camera.Projection() * a_camera.View());
  }
  if (a_camera.Target()) target.Finish();
}

void Painter::DrawLines(const Camera& a_camera) {
  const std::vector<DebugLines::Item>& lines = DebugLines::All();
  if (lines.empty() || a_camera.Target()) return;
  std::vector<ScreenVertex> ends;
  for (const DebugLines::Item& line : lines) {
    const Color32 color(line.color);
    for (Vector3 end : {line.from, line.to}) ends.push_back({end, {}, color});
  }
  glBindVertexArray(m_lineArrays.Get());
  glBindBuffer(GL_ARRAY_BUFFER, m_lineVertices.Get());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(ends.size() * sizeof(ScreenVertex)), ends.data(),
               GL_STREAM_DRAW);
  ScreenPainter::DescribeVertices();
  ScreenProgram& program = m_programs.Screen(Look::Picture);
  program.program.Use();
  const Matrix4x4 toView = a_camera.Projection() * a_camera.View();
  glUniformMatrix4fv(program.toView, 1, GL_FALSE, toView.elements.data());
  glUniform4f(program.clip, -1e30f, -1e30f, 1e30f, 1e30f);
  m_textures.Bind(nullptr);
  glDrawArrays(GL_LINES, 0, static_cast<GLsizei>(ends.size()));
}

void Painter::Show() {
  const int width = m_target.Width();
  const int height = m_target.Height();
  m_target.BindToRead();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

PixelRows Painter::Shot() {
  PixelRows picture{m_target.Width(), m_target.Height(), {}};
  if (picture.width == 0) return picture;
  picture.pixels.resize(static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height));
  m_target.BindToRead();
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  for (Color32& pixel : picture.pixels) pixel.a = 255;
  return picture;
}

}  // namespace qorv
