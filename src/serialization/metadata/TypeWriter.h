// Second half of the type library generator: builds the described types without their code and saves them as a library
// file. Types of the language are referred to, not written. How the generator is driven is told in TypeIndex.h.
#pragma once

#include <string_view>
#include <vector>

#include "serialization/metadata/TypeGraph.h"

namespace qorv::MetadataGen {

class TypeWriter {
 public:
  // a_dllName: path with folder and ending; the folder is made when it is missing, the file always ends in ".dll".
  // a_types: what a_graph resolved to. Single types, bases and marks that cannot be built are reported on the console
  // and left out; where the library as a whole would be wrong this throws, and no file is written.
  static void Write(std::string_view a_dllName, TypeGraph& a_graph, const std::vector<TypeTemplatePtr>& a_types);
};

}  // namespace qorv::MetadataGen
