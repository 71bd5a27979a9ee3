// Turns the authored content into what ships and what is downloaded: a bundle "Name.ab" for each folder below
// `bundles`, the table of template ids "Common/AssetManifest.bytes", and "Manifest.ab" with that table. The same
// content gives the same bytes.
#pragma once

#include <string>

namespace qorv {

// Checks all files first. False when one of them is wrong: it is logged, and nothing is written.
bool PackContent(const std::string& a_folder, const std::string& a_out);

}  // namespace qorv
