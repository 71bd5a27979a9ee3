// The second half of the type library generator: builds the described types, without code, and saves them in a library
// file. Types of the language are referred to, but not written. See TypeIndex.h for an example.
#pragma once

#include <string_view>
#include <vector>

#include "serialization/metadata/TypeGraph.h"

namespace qorv::MetadataGen {

class TypeWriter {
 public:
  // a_dllName is a path with an extension, which is replaced by ".dll". A missing folder is created. a_types is the
  // result of a_graph.Resolve(). Types, bases and marks that cannot be built are reported on the console and left out.
  // Throws LibraryError, without writing a file, if a type remains incomplete.
  static void Write(std::string_view a_dllName, TypeGraph& a_graph, const std::vector<TypeTemplatePtr>& a_types);
};

}  // namespace qorv::MetadataGen
