#include "engine/window/Painter.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/view/Camera.h"
#include "engine/view/DroppedCopies.h"

namespace qorv {

namespace {

// Returns the view for canvases without a camera, where a world unit is a display pixel. The depth range for models on
// them is the width of the display in both directions.
WorldView ViewOfScreens(int a_width, int a_height) {
  const float width = static_cast<float>(a_width);
  const float height = static_cast<float>(a_height);
  WorldView view;
  view.toView(0, 0) = 2 / width;
  view.toView(1, 1) = 2 / height;
  view.toView(2, 2) = 1 / width;
  view.toView(0, 3) = view.toView(1, 3) = -1;
  view.eye = {width / 2, height / 2, -100 * width};
  return view;
}

// Clips models on a canvas to the masks that contain them.
void CutTo(const ScreenDrawing& a_canvas) {
  const Vector2 min = a_canvas.toWorld.Point(Vector3(a_canvas.modelClip->Min())).XY();
  const Vector2 max = a_canvas.toWorld.Point(Vector3(a_canvas.modelClip->Max())).XY();
  auto pixel = [](float a_at) { return static_cast<int>(std::lround(std::clamp(a_at, 0.0f, 32767.0f))); };
  glEnable(GL_SCISSOR_TEST);
  glScissor(pixel(min.x), pixel(min.y), pixel(max.x) - pixel(min.x), pixel(max.y) - pixel(min.y));
}

std::vector<Camera*> InOrder(std::vector<Camera*> a_cameras) {
  std::ranges::stable_sort(a_cameras, {},
                           [](const Camera* a_camera) { return std::tuple(!a_camera->Target(), a_camera->order); });
  return a_cameras;
}

bool IsSeenBy(const ScreenDrawing& a_canvas, const Camera& a_camera) {
  return a_canvas.inWorld ? a_camera.Sees(a_canvas.layer) : a_canvas.camera == &a_camera;
}

}  // namespace

Painter::Painter() {
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

void Painter::Draw(int a_width, int a_height) {
  UpdateCopies();
  m_screens.FreeUnused();

  m_target.SetSize(a_width, a_height);
  m_target.Bind();
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  m_world.Gather();
  for (const Camera* camera : InOrder(Camera::All())) Draw(*camera);

  m_target.Bind();
  WorldView view = ViewOfScreens(a_width, a_height);
  for (const ScreenDrawing* canvas : ScreenDrawing::All()) {
    if (!canvas->IsOverlaid()) continue;
    m_screens.Draw(*canvas, view.toView);
    if (canvas->models.empty()) continue;
    view.models = &canvas->models;
    glClear(GL_DEPTH_BUFFER_BIT);
    if (canvas->modelClip) CutTo(*canvas);
    m_world.Draw(view);
    glDisable(GL_SCISSOR_TEST);
  }
  m_screens.Draw(DebugPanel::Draw(), view.toView);
  m_target.Finish();
  m_drawCalls = m_world.DrawCalls() + m_screens.DrawCalls();
}

void Painter::UpdateCopies() {
  for (const Ref<Texture>& texture : DroppedCopies::Textures()) {
    if (texture) m_textures.Refresh(*texture);
  }
  for (const Ref<Mesh>& mesh : DroppedCopies::Meshes()) {
    if (mesh) m_meshes.Find(*mesh);
  }
  m_textures.FreeUnused();
  m_meshes.FreeUnused();
}

void Painter::Draw(const Camera& a_camera) {
  GlTarget& target = a_camera.Target() ? m_textures.Target(*a_camera.Target()) : m_target;
  target.Bind();
  const Color color = a_camera.background;
  glClearColor(color.r, color.g, color.b, a_camera.Target() ? color.a : 1);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (a_camera.clears ? GL_COLOR_BUFFER_BIT : 0));

  const WorldView view{.toView = a_camera.Projection() * a_camera.View(),
                       .eye = a_camera.Owner().Position(),
                       .turn = a_camera.Owner().Rotation(),
                       .camera = &a_camera};
  m_world.Draw(view);
  DrawLines(a_camera);
  glEnable(GL_DEPTH_TEST);  // objects in front of a canvas hide it
  glDepthMask(GL_FALSE);
  for (const ScreenDrawing* canvas : ScreenDrawing::All()) {
    if (IsSeenBy(*canvas, a_camera)) m_screens.Draw(*canvas, view.toView);
  }
  glDepthMask(GL_TRUE);
  glDisable(GL_DEPTH_TEST);
  m_world.Draw(view, WorldPainter::Part::ScreenEffects);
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
  Upload(GL_ARRAY_BUFFER, m_lineVertices, ends, GL_STREAM_DRAW);
  ScreenPainter::DescribeVertices();
  ScreenProgram& program = m_programs.Screen(Shader::Picture);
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

PixelRows Painter::Screenshot() {
  PixelRows picture{m_target.Width(), m_target.Height(), {}};
  if (picture.width == 0) return picture;
  picture.pixels.resize(static_cast<size_t>(picture.width) * static_cast<size_t>(picture.height));
  m_target.BindToRead();
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  for (Color32& pixel : picture.pixels) pixel.a = 255;
  return picture;
}

}  // namespace qorv
