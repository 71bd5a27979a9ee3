#include "engine/window/Copies.h"

#include <algorithm>
#include <cstddef>

#include "engine/screen/ScreenDrawing.h"

namespace qorv {

namespace {

bool IsGone(const WeakCell& a_original) {
  const Ref<Object> original = Ref<Object>::Adopt(a_original.Lock());
  return !original;
}

void SetEdges(TextureEdges a_edges) {
  const GLint wrap = a_edges == TextureEdges::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

}  // namespace

// Multiplies the colours by their opacity, as the shaders expect it.
static std::vector<Color32> Multiplied(std::vector<Color32> a_pixels) {
  for (Color32& pixel : a_pixels) {
    if (pixel.a == 255) continue;
    const auto times = [&](uint8_t a_part) { return static_cast<uint8_t>((a_part * pixel.a + 127) / 255); };
    pixel = {times(pixel.r), times(pixel.g), times(pixel.b), pixel.a};
  }
  return a_pixels;
}

TextureCopies::Copy& TextureCopies::Find(const Texture& a_texture) {
  Copy& copy = m_copies.try_emplace(a_texture.Id(), a_texture).first->second;
  if (copy.change == a_texture.Change()) return copy;
  copy.change = a_texture.Change();
  copy.target = GlTarget();  // discarded after CameraPicture::Release or a change of its size
  const std::vector<Color32>& pixels = a_texture.PixelsToDraw();
  if (pixels.empty()) return copy;

  glBindTexture(GL_TEXTURE_2D, copy.texture.Get());
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, a_texture.Width(), a_texture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
               Multiplied(pixels).data());
  glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  return copy;
}

static void BindPixel(GlTexture& a_texture, Color32 a_color) {
  const bool isNew = !a_texture;
  glBindTexture(GL_TEXTURE_2D, a_texture.Get());
  if (!isNew) return;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &a_color);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

void TextureCopies::Bind(const Texture* a_texture) {
  if (!a_texture) return BindPixel(m_white, {255, 255, 255});
  Copy& copy = Find(*a_texture);
  if (copy.target.Width() > 0) {
    glBindTexture(GL_TEXTURE_2D, copy.target.Picture());
  } else if (copy.texture) {
    glBindTexture(GL_TEXTURE_2D, copy.texture.Get());
  } else {
    return BindPixel(m_clear, {});  // transparent: no camera has drawn into the picture yet
  }
  SetEdges(a_texture->Edges());
}

// Updates the bound texture from the first to the last row that has changed after `a_change`.
static void UploadChangedRows(const GlyphPicture& a_picture, uint32_t a_change) {
  const std::vector<uint32_t>& changes = a_picture.rowChanges;
  size_t first = 0;
  size_t end = changes.size();
  while (first < end && changes[first] <= a_change) ++first;
  while (first < end && changes[end - 1] <= a_change) --end;
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, static_cast<GLint>(first), a_picture.width, static_cast<GLsizei>(end - first),
                  GL_RED, GL_UNSIGNED_BYTE, a_picture.pixels.data() + first * static_cast<size_t>(a_picture.width));
}

void TextureCopies::Bind(const GlyphPicture& a_picture) {
  GlyphCopy& copy = m_glyphs[&a_picture];
  glBindTexture(GL_TEXTURE_2D, copy.texture.Get());
  const bool isResized = copy.width != a_picture.width || copy.height != a_picture.height;
  if (copy.change == a_picture.change && !isResized) return;
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  if (isResized) {
    copy.width = a_picture.width;
    copy.height = a_picture.height;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, copy.width, copy.height, 0, GL_RED, GL_UNSIGNED_BYTE,
                 a_picture.pixels.data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    SetEdges(TextureEdges::Clamp);
  } else {
    UploadChangedRows(a_picture, copy.change);
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  copy.change = a_picture.change;
}

GlTarget& TextureCopies::Target(CameraPicture& a_picture) {
  Copy& copy = Find(a_picture);
  copy.target.SetSize(a_picture.Width(), a_picture.Height());
  return copy.target;
}

void TextureCopies::FreeUnused() {
  std::erase_if(m_copies, [](const auto& a_copy) { return IsGone(a_copy.second.original); });
}

void WorldVertex::Describe() {
  constexpr GLsizei c_size = sizeof(WorldVertex);
  for (GLuint place = 0; place < 4; ++place) glEnableVertexAttribArray(place);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, c_size, Offset(offsetof(WorldVertex, at)));
  glVertexAttribPointer(1, 3, GL_BYTE, GL_TRUE, c_size, Offset(offsetof(WorldVertex, normal)));
  glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, c_size, Offset(offsetof(WorldVertex, uv)));
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, c_size, Offset(offsetof(WorldVertex, color)));
}

namespace {

// Returns smooth normals for vertices that several triangles share, and sharp edges between separate vertices.
std::vector<Vector3> Normals(const MeshData& a_data, const std::vector<uint32_t>& a_triangles) {
  std::vector<Vector3> normals(a_data.vertices.size());
  for (size_t i = 0; i < a_triangles.size(); i += 3) {
    const uint32_t* corner = &a_triangles[i];
    const Vector3 first = a_data.vertices[corner[0]];
    const Vector3 across = Cross(a_data.vertices[corner[1]] - first, a_data.vertices[corner[2]] - first);
    for (int k = 0; k < 3; ++k) normals[corner[k]] += across;
  }
  return normals;
}

std::vector<WorldVertex> Vertices(const MeshData& a_data, const std::vector<uint32_t>& a_triangles) {
  const std::vector<Vector3> normals = Normals(a_data, a_triangles);
  std::vector<WorldVertex> vertices(a_data.vertices.size());
  for (size_t i = 0; i < vertices.size(); ++i) {
    WorldVertex& vertex = vertices[i];
    vertex.at = a_data.vertices[i];
    const Vector3 normal = normals[i].Normalized() * 127;
    vertex.normal[0] = static_cast<int8_t>(normal.x);
    vertex.normal[1] = static_cast<int8_t>(normal.y);
    vertex.normal[2] = static_cast<int8_t>(normal.z);
    if (i < a_data.uvs.size()) vertex.uv = a_data.uvs[i];
    if (i < a_data.colors32.size()) vertex.color = a_data.colors32[i];
    if (i < a_data.colors.size()) vertex.color = Color32(a_data.colors[i]);
  }
  return vertices;
}

// Returns the triangles whose vertices all exist. The vertices may have been replaced by a shorter list after the
// triangles were set.
std::vector<uint32_t> WholeTriangles(const MeshData& a_data) {
  std::vector<uint32_t> whole;
  whole.reserve(a_data.triangles.size());
  for (size_t i = 0; i + 2 < a_data.triangles.size(); i += 3) {
    const uint32_t* corner = &a_data.triangles[i];
    if (std::max({corner[0], corner[1], corner[2]}) < a_data.vertices.size()) {
      whole.insert(whole.end(), corner, corner + 3);
    }
  }
  return whole;
}

void FillMesh(MeshCopy& a_copy, const MeshData& a_data) {
  const std::vector<uint32_t> triangles = WholeTriangles(a_data);
  glBindVertexArray(a_copy.arrays.Get());
  Upload(GL_ARRAY_BUFFER, a_copy.vertices, Vertices(a_data, triangles), GL_STATIC_DRAW);
  WorldVertex::Describe();
  Upload(GL_ELEMENT_ARRAY_BUFFER, a_copy.indices, triangles, GL_STATIC_DRAW);
  a_copy.indexCount = static_cast<GLsizei>(triangles.size());
  a_copy.hasBones = a_data.weights.size() == a_data.vertices.size() && !a_data.weights.empty();
  if (!a_copy.hasBones) return;
  Upload(GL_ARRAY_BUFFER, a_copy.weights, a_data.weights, GL_STATIC_DRAW);
  constexpr GLsizei c_size = sizeof(BoneWeights);
  glEnableVertexAttribArray(4);
  glVertexAttribIPointer(4, 4, GL_UNSIGNED_SHORT, c_size, Offset(offsetof(BoneWeights, bone)));
  glEnableVertexAttribArray(5);
  glVertexAttribPointer(5, 4, GL_FLOAT, GL_FALSE, c_size, Offset(offsetof(BoneWeights, weight)));
}

}  // namespace

MeshCopy& MeshCopies::Find(const Mesh& a_mesh) {
  std::unique_ptr<Kept>& kept = m_copies[a_mesh.Id()];
  if (!kept) {
    kept = std::make_unique<Kept>(a_mesh);
    kept->copy.number = ++m_lastNumber;
  }
  if (kept->copy.change != a_mesh.Change()) {
    kept->copy.change = a_mesh.Change();
    FillMesh(kept->copy, a_mesh.DataToDraw());
  }
  return kept->copy;
}

void MeshCopies::FreeUnused() {
  std::erase_if(m_copies, [](const auto& a_copy) { return IsGone(a_copy.second->original); });
}

}  // namespace qorv
