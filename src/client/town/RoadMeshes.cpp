// The roads of a town, and what stands on its empty tiles: one mesh for each material in place of an object for each
// tile.
#include <algorithm>
#include <vector>

#include "assets/AssetCacher.h"
#include "client/town/EnvironmentMesh.h"
#include "client/town/TownRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentTemplate.h"

namespace qorv {

static bool IsComplete(const EnvironmentMesh* a_piece) {
  return a_piece && a_piece->MeshData() && a_piece->MeshMaterial();
}

EnvironmentMesh* TownRenderer::GetEnvMesh(int32_t a_tid) {
  Ref<EnvironmentMesh>& piece = m_envMeshCache[a_tid];
  if (!piece) piece = AssetCacher::Instance()->CacheComponent<EnvironmentMesh>(a_tid);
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
    // They stand in the order of their ids.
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

static int32_t ExitsOf(const GridData& a_grid, IntVector2 a_cell) {
  const auto* road = As<RoadTileOccupant>(a_grid.Cell(a_cell.X, a_cell.Y));
  return road ? road->ExitCodes() : 0;
}

static bool HasHouseBeside(const GridData& a_grid, IntVector2 a_cell) {
  for (int32_t x = -1; x <= 1; ++x) {
    for (int32_t y = -1; y <= 1; ++y) {
      TileOccupant* neighbor = a_grid.Cell(a_cell.X + x, a_cell.Y + y);
      const bool isWall = As<WallTileOccupant>(neighbor) && !As<GateTileOccupant>(neighbor);
      if (As<BuildingTileOccupant>(neighbor) && !isWall) return true;
    }
  }
  return false;
}

// The streets of all towns are laid out alike. Where nobody lives yet there is only grass: of each cell, whether its
// street passes no house.
static std::vector<bool> FindLostRoads(const GridData& a_grid) {
  const IntVector2 size = a_grid.GridSize();
  const auto index = [&](IntVector2 a_cell) { return static_cast<size_t>(a_cell.X * size.Y + a_cell.Y); };
  std::vector<bool> seen(static_cast<size_t>(size.X * size.Y));
  std::vector<bool> lost(seen.size());
  for (int32_t x = 0; x < size.X; ++x) {
    for (int32_t y = 0; y < size.Y; ++y) {
      std::vector<IntVector2> street;
      const auto add = [&](IntVector2 a_cell) {
        if (ExitsOf(a_grid, a_cell) == 0 || seen[index(a_cell)]) return;
        seen[index(a_cell)] = true;
        street.push_back(a_cell);
      };
      add({x, y});
      bool isUsed = false;
      for (size_t i = 0; i < street.size(); ++i) {
        const IntVector2 cell = street[i];
        isUsed |= HasHouseBeside(a_grid, cell);
        for (size_t way = 0; way < RoadTileOccupant::s_dirOffset.size(); ++way) {
          if ((ExitsOf(a_grid, cell) & 1 << way) != 0) add(cell + RoadTileOccupant::s_dirOffset[way]);
        }
      }
      for (const IntVector2 cell : street) lost[index(cell)] = !isUsed;
    }
  }
  return lost;
}

void TownRenderer::CreateShapeMeshes() {
  const GridData* grid = m_town && m_town->Data ? m_town->Data->Grid.Get() : nullptr;
  std::vector<bool> lost = grid ? FindLostRoads(*grid) : std::vector<bool>();
  if ((!m_shapeRenderDirty && lost == m_lostRoads) || !m_outskirts) return;
  m_shapeRenderDirty = false;
  m_lostRoads = std::move(lost);
  const auto isLost = [&](const ShapeRenderInfo& a_piece) {
    if (!grid) return false;
    const Vector3 at = a_piece.m_position;
    const IntVector2 cell = GridData::WorldToGridCoordinatesFloorInt(at.x, at.z) + grid->Origin();
    return grid->Cell(cell.X, cell.Y) && m_lostRoads[static_cast<size_t>(cell.X * grid->GridSize().Y + cell.Y)];
  };
  DestroyShapeMeshInfo();
  for (const auto& [material, all] : m_shapeRenderInfos) {
    std::vector<ShapeRenderInfo> pieces = all;
    std::erase_if(pieces, isLost);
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
    // A piece that lacks what others have is white, and shows one point of the picture.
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
