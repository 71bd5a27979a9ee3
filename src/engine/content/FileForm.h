// How files become assets. A class says in its description which files it is made from; Content finds it by the ending:
//
//   QORV_DESCRIBE(Texture) {
//     type.With(New<FileForm>(".png .jpg", [](const ContentFile& a_file) -> Ref<EngineObject> {
//       return Texture::Decode(a_file.bytes, a_file.name);
//     }));
//   }
//
// A class can also be made from another asset of the same address, so that a picture is found as a sprite too:
//
//   type.With(New<FileForm>(TypeOf<Texture>(), [](EngineObject& a_texture) -> Ref<EngineObject> { ... }));
#pragma once

#include <string>

#include "engine/scene/EngineObject.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

struct ContentFile {
  std::string path;  // below its folder, with its ending
  std::string name;  // without folder and ending; an asset without a name of its own gets this one
  std::string bytes;
};

class FileForm final : public Mark {
  QORV_TYPE(FileForm, Mark)
 public:
  // Give none when they have logged themselves why nothing comes of it. Errors are logged with the file.
  using Make = Ref<EngineObject> (*)(const ContentFile& a_file);
  using MakeFrom = Ref<EngineObject> (*)(EngineObject& a_source);

  FileForm(std::string a_endings, Make a_make) : endings(std::move(a_endings)), make(a_make) {}
  FileForm(const TypeInfo& a_source, MakeFrom a_make) : source(&a_source), makeFrom(a_make) {}

  const std::string endings;  // with their dots, divided by blanks
  const Make make = nullptr;
  const TypeInfo* const source = nullptr;
  const MakeFrom makeFrom = nullptr;
};

}  // namespace qorv
