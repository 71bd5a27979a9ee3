/*
 * Writes the types from Types::All() to the file named by the only argument. Types are all added
 * before links are built and the graph is resolved. Exits with 2 on wrong usage, 1 on an
 * exception.
 */
#include <cstdio>
#include <exception>

#include "foundation/types/Types.h"
#include "serialization/metadata/TypeIndex.h"
#include "serialization/metadata/TypeWriter.h"

int main(int a_count, char** a_arguments) {
  using namespace qorv;
  if (a_count != 2) {
    std::fprintf(stderr, "Usage: write_type_library FILE.dll\n");
    return 2;
  }
  try {
    MetadataGen::TypeIndex index;
    for (const TypeInfo* type : Types::All()) index.AddType(&MetadataGen::Reflect(*type));
    index.Graph.BuildImplicitLinks();
    MetadataGen::TypeWriter::Write(a_arguments[1], index.Graph, index.Graph.Resolve());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
