// A surface of triangles. Code may read and write it without a window, until it drops the copy.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/view/Color32.h"

namespace qorv {

// Up to four bones that carry a vertex; the weights add up to 1.
struct BoneWeights {
  std::array<uint16_t, 4> bone{};
  std::array<float, 4> weight{1, 0, 0, 0};

  bool operator==(const BoneWeights&) const = default;
};

class Mesh final : public Asset {
  QORV_TYPE(Mesh, Asset)
 public:
  Mesh() = default;
  Ref<Mesh> Copy() const;

  // All reads but the bounds throw std::logic_error once the copy was dropped. Lists that were never set are empty.
  const std::vector<Vector3>& Vertices() const;
  const std::vector<Vector2>& Uvs() const;  // (0, 0) is the picture's lower left corner
  const std::vector<uint32_t>& Triangles() const;
  std::vector<Color> Colors() const;
  std::vector<Color32> Colors32() const;
  const std::vector<BoneWeights>& Weights() const;
  const std::vector<Matrix4x4>& BindPoses() const;
  int VertexCount() const { return m_vertexCount; }

  void SetVertices(std::vector<Vector3> a_vertices);  // the bounds then hold them all
  void SetUvs(std::vector<Vector2> a_uvs);
  // Three vertices each, clockwise as seen from the front. Throws when one is missing.
  void SetTriangles(std::vector<uint32_t> a_triangles);
  void SetColors(std::vector<Color> a_colors);
  void SetColors32(std::vector<Color32> a_colors);
  // For animated models: the bones of each vertex, and for each bone the way from the mesh into its space.
  void SetBones(std::vector<BoneWeights> a_weights, std::vector<Matrix4x4> a_bindPoses);
  void Clear();

  const Bounds& Box() const { return m_bounds; }
  void SetBox(const Bounds& a_bounds);

  // Frees the readable copy after the next drawing; the mesh can still be shown.
  void DropCopy();
  bool Readable() const { return m_readable; }

  // Rises with every change of what is drawn.
  uint32_t Change() const { return m_change; }

 private:
  friend class DeviceCopies;
  void CheckReadable() const;

  std::vector<Vector3> m_vertices;
  std::vector<Vector2> m_uvs;
  std::vector<uint32_t> m_triangles;
  std::vector<Color> m_colors;  // one of the two, as it was set
  std::vector<Color32> m_colors32;
  std::vector<BoneWeights> m_weights;
  std::vector<Matrix4x4> m_bindPoses;
  Bounds m_bounds;
  int m_vertexCount = 0;
  uint32_t m_change = 1;
  bool m_readable = true;
};

}  // namespace qorv
