#include "engine/view/Texture.h"

#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/view/DroppedCopies.h"
#include "engine/view/PictureFile.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Log.h"
#include "foundation/threads/LazyValue.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TextureEdges) {
  type.Namespace("Engine");
  QORV_MEMBERS(TextureEdges, Clamp, Repeat);
}

QORV_DESCRIBE(Texture) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".png .jpg .jpeg", [](const ContentFile& a_file) -> Ref<EngineObject> {
    return Texture::DecodeLater(a_file.bytes, a_file.name);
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

bool ReadFile(std::string_view a_file, const std::string& a_name, PixelRows& a_picture) {
  std::string fault;
  a_picture = PictureFile::Read(a_file, fault);
  if (!a_picture.pixels.empty()) return true;
  log::Final(SubSys().Error() + "picture \"" + a_name + "\" cannot be shown: " + fault);
  return false;
}

bool IsSide(int a_length) {
  return a_length >= 1 && a_length <= Texture::c_maxSide;
}

}  // namespace

// Lets Content::CheckAll report damaged picture files.
[[maybe_unused]] static const bool s_checked = [] {
  Content::AddCheck([](const EngineObject& a_asset) -> std::vector<std::string> {
    const auto* texture = dynamic_cast<const Texture*>(&a_asset);
    if (!texture || texture->IsValid()) return {};
    return {"the picture file is damaged"};
  });
  return true;
}();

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

struct Texture::Packed : LazyValue<PixelRows> {
  using LazyValue::LazyValue;
};
static Worker* s_unpacker = nullptr;

void Texture::DecodeInBackground() {
  static Worker worker("Pictures");
  s_unpacker = &worker;
}

Ref<Texture> Texture::DecodeLater(std::string a_file, std::string a_name) {
  int width = 0;
  int height = 0;
  if (!PictureFile::ReadSize(a_file, width, height)) return Decode(a_file, std::move(a_name));
  Ref<Texture> texture = New<Texture>();
  texture->SetName(std::move(a_name));
  texture->m_width = width;
  texture->m_height = height;
  texture->m_pixels = {};
  texture->m_packed = std::make_shared<Packed>([file = std::move(a_file), name = texture->Name()] {
    PixelRows picture;
    ReadFile(file, name, picture);
    return picture;
  });
  if (s_unpacker) texture->m_packed->ComputeOn(*s_unpacker);
  return texture;
}

bool Texture::IsValid() const {
  return !m_packed || !m_packed->Get().pixels.empty();
}

void Texture::Unpack() const {
  if (!m_packed) return;
  m_pixels = std::move(m_packed->Get().pixels);
  m_packed.reset();
  m_pixels.resize(static_cast<size_t>(m_width) * static_cast<size_t>(m_height));
}

bool Texture::Load(std::string_view a_file) {
  PixelRows picture;
  if (!ReadFile(a_file, Name(), picture)) return false;
  m_packed.reset();
  m_width = picture.width;
  m_height = picture.height;
  m_pixels = std::move(picture.pixels);
  m_readable = true;
  Upload();
  return true;
}

const std::vector<Color32>& Texture::Pixels() const {
  if (!m_readable) throw std::logic_error("The pixels of " + ToString() + " were freed by DropCopy");
  Unpack();
  return m_pixels;
}

const std::vector<Color32>& Texture::PixelsToDraw() const {
  Unpack();
  return m_pixels;
}

void Texture::FreeCopy() {
  if (m_readable) return;
  m_packed.reset();
  m_pixels = {};
}

void Texture::SetPixels(std::vector<Color32> a_pixels) {
  if (!m_readable) throw std::logic_error("The pixels of " + ToString() + " were freed by DropCopy");
  const size_t count = static_cast<size_t>(m_width) * static_cast<size_t>(m_height);
  if (a_pixels.size() != count) {
    throw std::invalid_argument(ToString() + " has " + std::to_string(count) + " pixels, not " +
                                std::to_string(a_pixels.size()));
  }
  m_packed.reset();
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
  if (!IsSide(a_width) || !IsSide(a_height)) throw std::invalid_argument("Invalid size of a camera picture");
  if (a_width == m_width && a_height == m_height) return;
  m_width = a_width;
  m_height = a_height;
  Release();
}

void CameraPicture::Release() {
  Upload();
}

}  // namespace qorv
