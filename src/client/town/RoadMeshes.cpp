// The part of TownRenderer for roads and objects on empty tiles. Creates one mesh per material instead of one object
// per tile.
#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/town/EnvironmentMesh.h"
#include "client/town/TownRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {

static bool IsComplete(const EnvironmentMesh* a_piece) {
  return a_piece && a_piece->MeshData() && a_piece->MeshMaterial();
}

EnvironmentMesh* TownRenderer::GetEnvMesh(int32_t a_tid) {
  Ref<EnvironmentMesh>& piece = m_envMeshCache[a_tid];
  if (!piece) piece = AssetCacher::Get().CacheComponent<EnvironmentMesh>(a_tid);
  return piece.Get();
}

int32_t TownRenderer::GetShape(RoadTileOccupant::Shape a_shape, Vector3 a_pos, Quaternion a_rotation) {
  if (a_shape == RoadTileOccupant::Shape::Empty || !m_environment) return -1;
  const std::vector<int32_t>& shapes = m_environment->Template()->RoadShapeTIDs;
  const auto index = static_cast<size_t>(a_shape);
  return index < shapes.size() ? GetVariant(shapes[index], a_pos, a_rotation) : -1;
}

int32_t TownRenderer::GetVariant(int32_t a_variantTID, Vector3 a_pos, Quaternion a_rotation) {
  if (a_variantTID == 0) return -1;
  const EnvironmentMesh* piece = GetEnvMesh(a_variantTID);
  if (!IsComplete(piece)) return -1;
  const Ref<Material>& material = piece->MeshMaterial();
  auto pieces = std::ranges::find(m_shapeRenderInfos, material,
                                  [](const auto& a_entry) -> const Ref<Material>& { return a_entry.first; });
  if (pieces == m_shapeRenderInfos.end()) {
    m_shapeRenderInfos.emplace_back(material, std::vector<ShapeRenderInfo>());
    pieces = m_shapeRenderInfos.end() - 1;
  }
  pieces->second.push_back({m_shapeRenderLastIndex, a_variantTID, a_pos, a_rotation});
  m_shapeRenderDirty = true;
  return m_shapeRenderLastIndex++;
}

void TownRenderer::RemoveShapeOrVariant(int32_t a_id) {
  if (a_id == -1) return;
  for (auto& [material, pieces] : m_shapeRenderInfos) {
    // The entries are sorted by id.
    const auto found = std::ranges::lower_bound(pieces, a_id, {}, &ShapeRenderInfo::m_id);
    if (found != pieces.end() && found->m_id == a_id) pieces.erase(found);
  }
  m_shapeRenderDirty = true;
}

TownRenderer::ShapeMeshInfo* TownRenderer::GetOrCreateMeshInfo(const Ref<Material>& a_material) {
  if (!a_material) return nullptr;
  const auto found = std::ranges::find(m_shapeMeshInfos, a_material, &ShapeMeshInfo::m_material);
  if (found != m_shapeMeshInfos.end()) return &*found;

  const Ref<Mesh> mesh = New<Mesh>();
  SceneObject* object = SceneObject::New("ShapeCombine:" + a_material->Name());
  object->SetParent(m_outskirts.Get(), Keep::World);
  object->Add<MeshHolder>()->SetShared(mesh);
  auto* drawn = object->Add<MeshDrawn>();
  drawn->castsShadows = false;
  drawn->SetSharedMaterial(a_material);
  return &m_shapeMeshInfos.emplace_back(ShapeMeshInfo{object, a_material, mesh});
}

void TownRenderer::CreateShapeMeshes() {
  if (!m_shapeRenderDirty || !m_outskirts) return;
  m_shapeRenderDirty = false;
  DestroyShapeMeshInfo();
  for (const auto& [material, pieces] : m_shapeRenderInfos) {
    if (const ShapeMeshInfo* info = GetOrCreateMeshInfo(material)) Merge(pieces, *info->m_mesh);
  }
}

void TownRenderer::Merge(const std::vector<ShapeRenderInfo>& a_pieces, Mesh& a_merged) {
  const auto forEach = [&](const auto& a_use) {
    for (const ShapeRenderInfo& info : a_pieces) {
      const EnvironmentMesh* piece = GetEnvMesh(info.m_meshTID);
      if (!IsComplete(piece)) continue;
      const Mesh& mesh = *piece->MeshData();
      if (!mesh.Vertices().empty() && !mesh.Triangles().empty()) a_use(info, mesh);
    }
  };

  size_t vertexCount = 0;
  size_t indexCount = 0;
  bool hasColors = false;
  bool hasUvs = false;
  forEach([&](const ShapeRenderInfo&, const Mesh& a_mesh) {
    vertexCount += a_mesh.Vertices().size();
    indexCount += a_mesh.Triangles().size();
    hasColors |= !a_mesh.DataToDraw().colors.empty() || !a_mesh.DataToDraw().colors32.empty();
    hasUvs |= !a_mesh.Uvs().empty();
  });

  std::vector<Vector3> vertices;
  std::vector<Color32> colors;
  std::vector<Vector2> uvs;
  std::vector<uint32_t> triangles;
  vertices.reserve(vertexCount);
  if (hasColors) colors.reserve(vertexCount);
  if (hasUvs) uvs.reserve(vertexCount);
  triangles.reserve(indexCount);
  forEach([&](const ShapeRenderInfo& a_info, const Mesh& a_mesh) {
    const auto first = static_cast<uint32_t>(vertices.size());
    for (Vector3 vertex : a_mesh.Vertices()) vertices.push_back(a_info.m_quaternion * vertex + a_info.m_position);
    for (uint32_t vertex : a_mesh.Triangles()) triangles.push_back(first + vertex);
    // If a piece has no colors or UVs but others do, use white and (0, 0).
    if (hasColors) {
      const MeshData& data = a_mesh.DataToDraw();
      colors.insert(colors.end(), data.colors32.begin(), data.colors32.end());
      for (Color color : data.colors) colors.emplace_back(color);
      colors.resize(vertices.size(), Color32(255, 255, 255));
    }
    if (hasUvs) {
      uvs.insert(uvs.end(), a_mesh.Uvs().begin(), a_mesh.Uvs().end());
      uvs.resize(vertices.size());
    }
  });

  a_merged.SetVertices(std::move(vertices));
  if (hasColors) a_merged.SetColors32(std::move(colors));
  if (hasUvs) a_merged.SetUvs(std::move(uvs));
  a_merged.SetTriangles(std::move(triangles));
  a_merged.DropCopy();
}

void TownRenderer::DestroyShapeMeshInfo() {
  for (const ShapeMeshInfo& info : m_shapeMeshInfos) {
    Destroy(info.m_gameObject);
    Destroy(info.m_mesh);
  }
  m_shapeMeshInfos.clear();
}

void TownRenderer::DestroyShapeRenderInfos() {
  DestroyShapeMeshInfo();
  m_shapeRenderInfos.clear();
  m_shapeRenderLastIndex = 0;
  m_shapeRenderDirty = false;
}

}  // namespace qorv
