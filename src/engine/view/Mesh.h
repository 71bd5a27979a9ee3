// A surface that consists of triangles. Its data can be read and changed without a window, until DropCopy is called.
#pragma once

#include <array>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/view/Color32.h"

namespace qorv {

// Up to four bones that move a vertex. The weights add up to 1.
struct BoneWeights {
  QORV_STRUCT(BoneWeights)
  std::array<uint16_t, 4> bone{};
  std::array<float, 4> weight{1, 0, 0, 0};

  bool operator==(const BoneWeights&) const = default;
};

struct MeshData {
  QORV_STRUCT(MeshData)
  std::vector<Vector3> vertices;
  std::vector<Vector2> uvs;
  std::vector<uint32_t> triangles;
  std::vector<Color> colors;  // only one of the two is filled, depending on the setter
  std::vector<Color32> colors32;
  std::vector<BoneWeights> weights;

  bool operator==(const MeshData&) const = default;
};

class Mesh final : public Asset {
  QORV_TYPE(Mesh, Asset)
 public:
  Mesh() = default;
  Ref<Mesh> Copy() const;

  // The data of the mesh. After DropCopy, reading and changing it throws std::logic_error.
  const std::vector<Vector3>& Vertices() const { return Readable().vertices; }
  const std::vector<Vector2>& Uvs() const { return Readable().uvs; }  // (0, 0) is the lower left corner of the texture
  const std::vector<uint32_t>& Triangles() const { return Readable().triangles; }
  std::vector<Color> Colors() const;
  const std::vector<BoneWeights>& Weights() const { return Readable().weights; }
  int VertexCount() const { return m_vertexCount; }
  // For each bone, the matrix from mesh space to bone space.
  const std::vector<Matrix4x4>& BindPoses() const { return m_bindPoses; }

  void SetVertices(std::vector<Vector3> a_vertices);  // also sets Box to the bounding box of the vertices
  void SetUvs(std::vector<Vector2> a_uvs);
  // Three vertex indices per triangle, clockwise when seen from the front. Throws if an index is out of range.
  void SetTriangles(std::vector<uint32_t> a_triangles);
  void SetColors(std::vector<Color> a_colors);
  void SetColors32(std::vector<Color32> a_colors);
  void SetBones(std::vector<BoneWeights> a_weights, std::vector<Matrix4x4> a_bindPoses);
  void Clear();

  // The bounding box in mesh space. Can be larger than the vertices require.
  const Bounds& Box() const { return m_box; }
  void SetBox(const Bounds& a_box) { m_box = a_box; }

  // Frees the readable data after the next frame is drawn. The mesh can still be shown.
  void DropCopy();

  // Used by the window for drawing. Change increases with each change of the data. The data is empty after it was
  // freed.
  uint32_t Change() const { return m_change; }
  const MeshData& DataToDraw() const { return m_data; }

 private:
  friend class DroppedCopies;
  const MeshData& Readable() const;
  MeshData& Written();
  void FreeCopy();

  MeshData m_data;
  std::vector<Matrix4x4> m_bindPoses;
  Bounds m_box;
  int m_vertexCount = 0;
  uint32_t m_change = 1;
  bool m_readable = true;
};

}  // namespace qorv
