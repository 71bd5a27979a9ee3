#include "engine/view/Texture.h"

#include <stdexcept>

#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/view/DroppedCopies.h"
#include "engine/view/PictureFile.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TextureEdges) {
  type.Namespace("Engine");
  QORV_MEMBERS(TextureEdges, Clamp, Repeat);
}

QORV_DESCRIBE(Texture) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".png .jpg .jpeg", [](const ContentFile& a_file) -> Ref<EngineObject> {
    return Texture::Decode(a_file.bytes, a_file.name);
  }));
}
struct CameraPictureFile {
  QORV_STRUCT(CameraPictureFile)
  int width = 0;
  int height = 0;
  bool operator==(const CameraPictureFile&) const = default;
};
QORV_DESCRIBE_STRUCT(CameraPictureFile) {
  type.Namespace("Engine");
  QORV_FIELDS(width, height);
}
QORV_DESCRIBE(CameraPicture) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".camerapicture", [](const ContentFile& a_file) -> Ref<EngineObject> {
    CameraPictureFile read;
    ContentReader().ReadFields(ContentReader::Parse(a_file), TypeOf<CameraPictureFile>(), &read, {"id"});
    Ref<CameraPicture> picture = New<CameraPicture>();
    picture->SetSize(read.width, read.height);
    return picture;
  }));
}

namespace {

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("Texture", LogLevel::All);
  return channel;
}

bool IsSide(int a_length) {
  return a_length >= 1 && a_length <= Texture::c_maxSide;
}

}  // namespace

Ref<Texture> Texture::Make(int a_width, int a_height) {
  if (!IsSide(a_width) || !IsSide(a_height)) return nullptr;
  Ref<Texture> texture = New<Texture>();
  texture->m_width = a_width;
  texture->m_height = a_height;
  texture->m_pixels.assign(static_cast<size_t>(a_width) * static_cast<size_t>(a_height), Color32());
  return texture;
}

Ref<Texture> Texture::Decode(std::string_view a_file, std::string a_name) {
  Ref<Texture> texture = New<Texture>();
  texture->SetName(std::move(a_name));
  return texture->Load(a_file) ? texture : nullptr;
}

bool Texture::Load(std::string_view a_file) {
  std::string fault;
  PixelRows picture = PictureFile::Read(a_file, fault);
  if (picture.pixels.empty()) {
    log::Final(SubSys().Error() + "picture \"" + Name() + "\" is not shown: " + fault);
    return false;
  }
  m_width = picture.width;
  m_height = picture.height;
  m_pixels = std::move(picture.pixels);
  m_readable = true;
  Upload();
  return true;
}

const std::vector<Color32>& Texture::Pixels() const {
  if (!m_readable) throw std::logic_error("The pixels of " + ToString() + " cannot be read any more");
  return m_pixels;
}

void Texture::SetPixels(std::vector<Color32> a_pixels) {
  if (!m_readable) throw std::logic_error("The pixels of " + ToString() + " cannot be written any more");
  if (a_pixels.size() != m_pixels.size()) {
    throw std::invalid_argument(ToString() + " has " + std::to_string(m_pixels.size()) + " pixels, not " +
                                std::to_string(a_pixels.size()));
  }
  m_pixels = std::move(a_pixels);
}

size_t Texture::MemoryUsed() const {
  return sizeof *this + m_pixels.capacity() * sizeof(Color32);
}

void Texture::DropCopy() {
  if (!m_readable) return;
  m_readable = false;
  DroppedCopies::Add(this);
}

std::string Texture::ToPng() const {
  return PictureFile::WritePng({m_width, m_height, Pixels()});
}

CameraPicture::CameraPicture() {
  m_pixels = {};
  m_readable = false;
  m_edges = TextureEdges::Clamp;
}

Ref<CameraPicture> CameraPicture::Make(int a_width, int a_height) {
  if (!IsSide(a_width) || !IsSide(a_height)) return nullptr;
  Ref<CameraPicture> picture = New<CameraPicture>();
  picture->SetSize(a_width, a_height);
  return picture;
}

void CameraPicture::SetSize(int a_width, int a_height) {
  if (!IsSide(a_width) || !IsSide(a_height)) throw std::invalid_argument("No camera picture can have that size");
  if (a_width == m_width && a_height == m_height) return;
  m_width = a_width;
  m_height = a_height;
  Release();
}

void CameraPicture::Release() {
  m_created = false;
  Upload();
}

}  // namespace qorv
