// The copies of textures and meshes on the graphics device. They are created when a texture or mesh is first drawn,
// updated when it has changed, and freed after it was destroyed.
#pragma once

#include <memory>
#include <unordered_map>

#include "engine/view/Mesh.h"
#include "engine/view/Texture.h"
#include "engine/window/Gl.h"

namespace qorv {

struct GlyphPicture;

class TextureCopies {
 public:
  // Binds the texture to the current texture unit. Null binds a white pixel.
  void Bind(const Texture* a_texture);
  void Bind(const GlyphPicture& a_picture);
  // Returns the framebuffer for a picture that a camera draws into.
  GlTarget& Target(CameraPicture& a_picture);

  void Refresh(const Texture& a_texture) { Find(a_texture); }
  void FreeUnused();
  size_t Count() const { return m_copies.size(); }

 private:
  struct Copy {
    explicit Copy(const Texture& a_texture) : original(&a_texture) {}
    WeakCell original;
    GlTexture texture;
    GlTarget target;  // only for a CameraPicture
    uint32_t change = 0;
  };
  struct GlyphCopy {
    GlTexture texture;
    uint32_t change = 0;
    int width = 0;
    int height = 0;
  };

  Copy& Find(const Texture& a_texture);

  std::unordered_map<uint32_t, Copy> m_copies;  // by id of the texture
  std::unordered_map<const GlyphPicture*, GlyphCopy> m_glyphs;
  GlTexture m_white;
  GlTexture m_clear;
};

struct MeshCopy {
  GlArrays arrays;
  GlBuffer vertices;
  GlBuffer indices;
  GlBuffer weights;
  GLsizei indexCount = 0;
  bool hasBones = false;
  uint32_t change = 0;
  uint32_t number = 0;  // unique number for sorting by mesh
};

class MeshCopies {
 public:
  MeshCopy& Find(const Mesh& a_mesh);
  void FreeUnused();
  size_t Count() const { return m_copies.size(); }

 private:
  struct Kept {
    explicit Kept(const Mesh& a_mesh) : original(&a_mesh) {}
    WeakCell original;
    MeshCopy copy;
  };

  std::unordered_map<uint32_t, std::unique_ptr<Kept>> m_copies;  // by id of the mesh
  uint32_t m_lastNumber = 0;
};

// The format of world vertices in vertex buffers.
struct WorldVertex {
  Vector3 at;
  int8_t normal[4] = {};
  Vector2 uv;
  Color32 color{255, 255, 255, 255};

  // Sets the vertex attributes of the bound vertex array for the bound buffer.
  static void Describe();
};

}  // namespace qorv
