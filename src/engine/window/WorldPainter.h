// Draws what cameras see of the world. What is shown is gathered once a frame; for each camera it is sorted, and things
// with the same mesh and the same look go to the library in one call.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/view/Material.h"
#include "engine/window/Copies.h"
#include "engine/window/Looks.h"

namespace qorv {

class Camera;
class Drawn;
class LineDrawn;
class Particles;
class SceneObject;
class SkinnedDrawn;

// What the shaders know of one thing: seven texels.
struct WorldInstance {
  Vector4 rows[3];  // its place in the world
  Vector4 color;
  Vector4 tint;
  Vector4 textureScale;
  float tintAmount = 0;
  float firstBone = 0;
  float unused[2] = {};
};

// From where the world is looked at.
struct WorldView {
  Matrix4x4 toView;  // to the cube from -1 to 1
  Vector3 eye;
  Quaternion turn;
  const Camera* camera = nullptr;                 // whose layers count
  const std::vector<uint32_t>* models = nullptr;  // in place of a camera: those on a screen that are drawn
};

class WorldPainter {
 public:
  WorldPainter(Programs& a_programs, TextureCopies& a_textures, MeshCopies& a_meshes)
      : m_programs(a_programs), m_textures(a_textures), m_meshes(a_meshes) {}

  void Gather();
  // Into the bound target. Effects of screens lie over the canvases of their camera, so they are drawn apart.
  enum class Part { World, ScreenEffects };
  void Draw(const WorldView& a_view, Part a_part = Part::World);

  int DrawCalls() const { return m_drawCalls; }  // since Gather

 private:
  struct Surface {
    Look look = Look::Unlit;
    int queue = 2000;
    const Texture* texture = nullptr;
    WorldInstance values;
  };
  struct Item {
    const Drawn* drawn = nullptr;
    MeshCopy* mesh = nullptr;  // none for lines and particles, whose triangles depend on the camera
    Surface surface;
    Bounds box;
    int layer = 0;
    int sortingLayer = 0;
    uint32_t topOnScreen = 0;  // the top of its tree on a screen; 0 when a camera sees it
    bool mirrored = false;
    bool skinned = false;
    bool casts = false;
    uint64_t group = 0;  // equal for things that can be drawn together
    float distance = 0;  // from the camera that is drawn now
  };
  struct Batch {
    const Item* item = nullptr;
    int first = 0;  // among the things that are seen
    int count = 0;
    float nearest = 0;
    int streamFirst = 0;  // the indices of lines and particles
    int streamCount = 0;
  };

  void DrawShadows(const Matrix4x4& a_viewProjection);
  static Surface SurfaceOf(const Material* a_material);
  static void Apply(const MaterialValues& a_values, Surface& a_surface);
  void Add(const Drawn& a_drawn);
  void AddBones(const SkinnedDrawn& a_skinned, Item& a_item);

  void Select(const WorldView& a_view, Part a_part);
  void Sort();
  void MakeBatches();
  void AddStream(const Item& a_item, const WorldView& a_view);
  void AddLine(const LineDrawn& a_line, Vector3 a_eye);
  void AddParticles(const Particles& a_particles, Quaternion a_turn);
  void AddQuad(uint32_t a_first);
  void DrawBatch(const Batch& a_batch, const Matrix4x4& a_viewProjection);

  Programs& m_programs;
  TextureCopies& m_textures;
  MeshCopies& m_meshes;

  std::vector<Item> m_items;
  std::unordered_map<const Material*, Surface> m_surfaces;  // of this frame
  std::vector<Vector4> m_bones;

  // For the camera that is drawn now.
  std::vector<Item*> m_seen;
  std::vector<Batch> m_batches;
  std::vector<WorldInstance> m_instances;
  std::vector<WorldVertex> m_stream;
  std::vector<uint32_t> m_streamIndices;

  struct TextureBuffer {
    GlBuffer buffer;
    GlTexture texture;
    void Fill(const void* a_bytes, size_t a_size);
  };
  TextureBuffer m_instanceBuffer;
  TextureBuffer m_boneBuffer;
  GlArrays m_streamArrays;
  GlBuffer m_streamVertices;
  GlBuffer m_streamElements;
  bool m_isHazy = false;
  Vector3 m_light;  // where it shines to
  int m_drawCalls = 0;
};

}  // namespace qorv
