// A picture for materials and screens. Its pixels can be read and changed without a window. The window keeps a copy on
// the graphics device, which is updated after Upload.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/view/Color32.h"

namespace qorv {

// How the texture is continued beyond its edges: by its border pixels or by repetition.
enum class TextureEdges { Clamp, Repeat };
QORV_ENUM(TextureEdges)

class Texture : public Asset {
  QORV_TYPE(Texture, Asset)
 public:
  static constexpr int c_maxSide = 4096;

  Texture() = default;  // one transparent pixel
  // Creates a transparent texture. Returns null if a side is less than 1 or greater than c_maxSide.
  static Ref<Texture> Make(int a_width, int a_height);
  // Decodes a PNG or JPEG file, which may come from an untrusted source. Returns null and logs the reason if it is
  // invalid.
  static Ref<Texture> Decode(std::string_view a_file, std::string a_name = "");
  // For files that were already checked by Content::CheckAll. The file is decoded when its pixels are needed, since
  // most pictures are not used in every session. Damaged files result in a transparent texture.
  static Ref<Texture> DecodeLater(std::string a_file, std::string a_name);
  bool IsValid() const;
  // Called when there is a window. After this, DecodeLater decodes on a background thread.
  static void DecodeInBackground();

  int Width() const { return m_width; }
  int Height() const { return m_height; }

  // Replaces the size and the pixels by those of a PNG or JPEG file. Returns false and changes nothing if the file is
  // invalid.
  bool Load(std::string_view a_file);

  // Row by row, starting with the LOWEST row. Throws std::logic_error after DropCopy.
  const std::vector<Color32>& Pixels() const;
  // Requires exactly Width() * Height() pixels. The change is shown after the next Upload.
  void SetPixels(std::vector<Color32> a_pixels);
  void Upload() { ++m_change; }
  // Frees the pixels after the next frame is drawn. The texture can still be shown.
  void DropCopy();
  std::string ToPng() const;

  TextureEdges Edges() const { return m_edges; }
  void SetEdges(TextureEdges a_edges) { m_edges = a_edges; }

  size_t MemoryUsed() const override;

  // Used by the window for drawing. Change increases when the window's copy is outdated. The pixels are empty after
  // they were freed.
  uint32_t Change() const { return m_change; }
  const std::vector<Color32>& PixelsToDraw() const;

 protected:
  friend class DroppedCopies;
  void FreeCopy();
  void Unpack() const;

  struct Packed;

  int m_width = 1;
  int m_height = 1;
  mutable std::vector<Color32> m_pixels{Color32()};
  mutable std::shared_ptr<const Packed> m_packed;  // the file, until its pixels are needed
  TextureEdges m_edges = TextureEdges::Repeat;
  uint32_t m_change = 1;
  bool m_readable = true;
};

// A texture that a Camera draws into. It keeps the last picture while the camera is disabled. Its pixels cannot be
// read. The camera and the screens that show the picture refer to the same file, for example "Models.camerapicture"
// with the content {"width": 512, "height": 512}.
class CameraPicture final : public Texture {
  QORV_TYPE(CameraPicture, Texture)
 public:
  CameraPicture();
  static Ref<CameraPicture> Make(int a_width, int a_height);

  // The picture has a depth buffer of 24 bits. Its memory is allocated when the camera first draws into it.
  void SetSize(int a_width, int a_height);
  // Frees the memory. The picture is lost.
  void Release();
};

}  // namespace qorv
