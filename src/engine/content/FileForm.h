// Declares how files are loaded as assets. A class adds a FileForm to its description, and Content finds it by the
// file's ending:
//
//   QORV_DESCRIBE(Texture) {
//     type.With(New<FileForm>(".png .jpg", [](const ContentFile& a_file) -> Ref<EngineObject> {
//       return Texture::Decode(a_file.bytes, a_file.name);
//     }));
//   }
//
// A class can also be made from another asset with the same address, for example a sprite from a texture:
//
//   type.With(New<FileForm>(TypeOf<Texture>(), [](EngineObject& a_texture) -> Ref<EngineObject> { ... }));
#pragma once

#include <string>

#include "engine/scene/EngineObject.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

struct ContentFile {
  std::string path;  // relative to the content folder, with ending
  std::string name;  // without folder and ending; the default name of the asset
  std::string bytes;
};

class FileForm final : public Mark {
  QORV_TYPE(FileForm, Mark)
 public:
  // Return null if the asset cannot be made and the reason was logged already. Exceptions are logged with the file's
  // path.
  using Make = Ref<EngineObject> (*)(const ContentFile& a_file);
  using MakeFrom = Ref<EngineObject> (*)(EngineObject& a_source);

  FileForm(std::string a_endings, Make a_make) : endings(std::move(a_endings)), make(a_make) {}
  FileForm(const TypeInfo& a_source, MakeFrom a_make) : source(&a_source), makeFrom(a_make) {}

  const std::string endings;  // separated by spaces, each with its dot
  const Make make = nullptr;
  const TypeInfo* const source = nullptr;
  const MakeFrom makeFrom = nullptr;
};

}  // namespace qorv
