// Draws the objects of the world. Gather collects them once per frame. Draw sorts them for a camera and draws objects
// with the same mesh and material in a single call.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/view/Material.h"
#include "engine/window/Copies.h"
#include "engine/window/Shaders.h"

namespace qorv {

class Camera;
class Drawn;
class LineDrawn;
class Particles;
class SkinnedDrawn;

// The data of one object for the shaders. Its size must be seven texels.
struct WorldInstance {
  Vector4 rows[3];  // the world transform
  Vector4 color;
  Vector4 tint;
  Vector4 textureScale;
  float tintAmount = 0;
  float firstBone = 0;
  float unused[2] = {};
};

// The position and direction from which the world is drawn.
struct WorldView {
  Matrix4x4 toView;  // world to clip space, with coordinates from -1 to 1
  Vector3 eye;
  Quaternion turn;
  const Camera* camera = nullptr;                 // determines which layers are visible
  const std::vector<uint32_t>* models = nullptr;  // if set instead of a camera, only these models on a canvas are drawn
};

class WorldPainter {
 public:
  WorldPainter(ShaderPrograms& a_programs, TextureCopies& a_textures, MeshCopies& a_meshes)
      : m_programs(a_programs), m_textures(a_textures), m_meshes(a_meshes) {}

  void Gather();
  // Draws into the bound framebuffer. Effects with a sorting layer of their own appear in front of the camera's
  // canvases, so they are drawn separately.
  enum class Part { World, ScreenEffects };
  void Draw(const WorldView& a_view, Part a_part = Part::World);

  int DrawCalls() const { return m_drawCalls; }  // since Gather

 private:
  struct Surface {
    Shader shader = Shader::Unlit;
    int queue = 2000;
    const Texture* texture = nullptr;
    WorldInstance values;
  };
  struct Item {
    const Drawn* drawn = nullptr;
    MeshCopy* mesh = nullptr;  // null for lines and particles, whose triangles depend on the camera
    Surface surface;
    Bounds box;
    int layer = 0;
    int sortingLayer = 0;
    uint32_t topOnScreen = 0;  // the result of TopOnScreen; 0 for objects that cameras show
    bool mirrored = false;
    bool skinned = false;
    bool casts = false;
    uint64_t group = 0;  // equal for objects that can be drawn together
    float distance = 0;  // from the current camera
  };
  struct Batch {
    const Item* item = nullptr;
    int first = 0;  // index in m_seen
    int count = 0;
    float nearest = 0;
    int streamFirst = 0;  // index in m_streamIndices, for lines and particles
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

  ShaderPrograms& m_programs;
  TextureCopies& m_textures;
  MeshCopies& m_meshes;

  std::vector<Item> m_items;
  std::unordered_map<const Material*, Surface> m_surfaces;  // cached for the current frame
  std::vector<Vector4> m_bones;

  // For the current camera.
  std::vector<Item*> m_seen;
  std::vector<Batch> m_batches;
  std::vector<WorldInstance> m_instances;
  std::vector<WorldVertex> m_stream;
  std::vector<uint32_t> m_streamIndices;

  struct TextureBuffer {
    GlBuffer buffer;
    GlTexture texture;
    template <class T>
    void Fill(const std::vector<T>& a_items);
  };
  TextureBuffer m_instanceBuffer;
  TextureBuffer m_boneBuffer;
  GlArrays m_streamArrays;
  GlBuffer m_streamVertices;
  GlBuffer m_streamElements;
  bool m_isHazy = false;
  Vector3 m_light;  // direction of the light
  int m_drawCalls = 0;
};

}  // namespace qorv
