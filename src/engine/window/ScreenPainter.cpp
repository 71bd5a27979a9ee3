#include "engine/window/ScreenPainter.h"

#include <algorithm>
#include <cstddef>

#include "engine/view/Material.h"

namespace qorv {

namespace {

Shader ShaderOf(const ScreenRun& a_run) {
  if (a_run.glyphs) return Shader::Text;
  const bool grey =
      a_run.material && !a_run.material->Destroyed() && FindShader(a_run.material->Shader()) == Shader::GreyPicture;
  return grey ? Shader::GreyPicture : Shader::Picture;
}

// The area that a run covers on its canvas, and whether it repeats its texture.
struct Cover {
  Vector2 low{1e30f, 1e30f};
  Vector2 high{-1e30f, -1e30f};
  bool repeats = false;

  Cover(const ScreenDrawing& a_canvas, const ScreenRun& a_run) {
    for (uint32_t i = a_run.firstIndex; i < a_run.firstIndex + a_run.indexCount; ++i) {
      const ScreenVertex& vertex = a_canvas.vertices[a_canvas.indices[i]];
      low = {std::min(low.x, vertex.at.x), std::min(low.y, vertex.at.y)};
      high = {std::max(high.x, vertex.at.x), std::max(high.y, vertex.at.y)};
      repeats |= std::min(vertex.uv.x, vertex.uv.y) < -0.001f || std::max(vertex.uv.x, vertex.uv.y) > 1.001f;
    }
  }
  bool Touches(const Cover& a_other) const {
    return low.x < a_other.high.x && a_other.low.x < high.x && low.y < a_other.high.y && a_other.low.y < high.y;
  }
};

// Runs that are drawn with a single call.
struct Group {
  std::vector<const ScreenRun*> runs;
  std::vector<Cover> covers;

  bool Touches(const Cover& a_cover) const {
    return std::ranges::any_of(covers, [&](const Cover& a_own) { return a_own.Touches(a_cover); });
  }
};

std::vector<Group> Join(const ScreenDrawing& a_canvas) {
  constexpr size_t c_lookBack = 32;
  std::vector<Group> groups;
  for (const ScreenRun& run : a_canvas.runs) {
    const Cover cover(a_canvas, run);
    Group* alike = nullptr;
    for (size_t back = 0; back < std::min(groups.size(), c_lookBack); ++back) {
      Group& group = groups[groups.size() - 1 - back];
      if (run.LooksLike(*group.runs.front())) {
        alike = &group;
        break;
      }
      if (group.Touches(cover)) break;
    }
    if (!alike) alike = &groups.emplace_back();
    alike->runs.push_back(&run);
    alike->covers.push_back(cover);
  }
  return groups;
}

}  // namespace

void ScreenPainter::Fill(Copy& a_copy, const ScreenDrawing& a_canvas) {
  a_copy.change = a_canvas.change;
  a_copy.isNew = false;
  a_copy.batches.clear();
  std::vector<uint32_t> indices;
  indices.reserve(a_canvas.indices.size());
  for (const Group& group : Join(a_canvas)) {
    Batch& batch = a_copy.batches.emplace_back();
    batch.run = *group.runs.front();
    batch.repeats = std::ranges::any_of(group.covers, &Cover::repeats);
    batch.firstIndex = static_cast<uint32_t>(indices.size());
    for (const ScreenRun* run : group.runs) {
      const auto first = a_canvas.indices.begin() + run->firstIndex;
      indices.insert(indices.end(), first, first + run->indexCount);
    }
    batch.indexCount = static_cast<uint32_t>(indices.size()) - batch.firstIndex;
  }

  glBindVertexArray(a_copy.arrays.Get());
  Upload(GL_ARRAY_BUFFER, a_copy.vertices, a_canvas.vertices, GL_DYNAMIC_DRAW);
  Upload(GL_ELEMENT_ARRAY_BUFFER, a_copy.indices, indices, GL_DYNAMIC_DRAW);
  DescribeVertices();
}

void ScreenPainter::DescribeVertices() {
  constexpr GLsizei c_size = sizeof(ScreenVertex);
  for (GLuint place : {0u, 2u, 3u}) glEnableVertexAttribArray(place);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, c_size, Offset(offsetof(ScreenVertex, at)));
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, c_size, Offset(offsetof(ScreenVertex, uv)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, c_size, Offset(offsetof(ScreenVertex, color)));
}

void ScreenPainter::Draw(const ScreenDrawing& a_canvas, const Matrix4x4& a_worldToView) {
  Copy& copy = m_copies[a_canvas.id];
  copy.isUsed = true;
  if (copy.isNew || copy.change != a_canvas.change) Fill(copy, a_canvas);

  const Matrix4x4 toView = a_worldToView * a_canvas.toWorld;
  glActiveTexture(GL_TEXTURE0 + ShaderPrograms::c_picture);
  glEnable(GL_BLEND);
  glBindVertexArray(copy.arrays.Get());
  for (const Batch& batch : copy.batches) DrawBatch(batch, toView);
  glBindSampler(ShaderPrograms::c_picture, 0);
}

void ScreenPainter::DrawBatch(const Batch& a_batch, const Matrix4x4& a_toView) {
  if (!m_clamped) {
    // Clamped, so that texture filtering does not blend in the opposite edge of the picture.
    glGenSamplers(1, &m_clamped);
    glSamplerParameteri(m_clamped, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glSamplerParameteri(m_clamped, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(m_clamped, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  }
  const ScreenRun& run = a_batch.run;
  const Texture* texture = run.texture && !run.texture->Destroyed() ? run.texture : nullptr;
  if (run.glyphs) {
    m_textures.Bind(*run.glyphs);
  } else {
    m_textures.Bind(texture);
  }
  glBindSampler(ShaderPrograms::c_picture, texture && !a_batch.repeats ? m_clamped : 0);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

  ScreenProgram& screen = m_programs.Screen(ShaderOf(run));
  screen.program.Use();
  glUniformMatrix4fv(screen.toView, 1, GL_FALSE, a_toView.elements.data());
  const Rect clip = run.clip.value_or(Rect(-1e30f, -1e30f, 2e30f, 2e30f));
  glUniform4f(screen.clip, clip.Min().x, clip.Min().y, clip.Max().x, clip.Max().y);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(a_batch.indexCount), GL_UNSIGNED_INT,
                 Offset(a_batch.firstIndex * sizeof(uint32_t)));
  ++m_drawCalls;
}

void ScreenPainter::FreeUnused() {
  std::erase_if(m_copies, [](const auto& a_copy) { return !a_copy.second.isUsed; });
  for (auto& [canvas, copy] : m_copies) copy.isUsed = false;
  m_drawCalls = 0;
}

}  // namespace qorv
