// Packs the authored content for shipping and downloading: a bundle "Name.ab" for each folder below `bundles`, the
// table of template ids "Common/AssetManifest.bytes", and "Manifest.ab", which contains that table. The output is
// deterministic.
#pragma once

#include <string>

namespace qorv {

// Checks all files first. If there is a fault, it is logged, nothing is written, and false is returned.
bool PackContent(const std::string& a_folder, const std::string& a_out);

}  // namespace qorv
