// The benchmarks write to temporary folders, which are gone when the program ends.
#include "support/TestFolders.h"

namespace qorv {
namespace {

const TestFolders s_folders;

}  // namespace
}  // namespace qorv
