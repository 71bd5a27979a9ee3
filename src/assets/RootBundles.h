// The last step of packing. Writes the list of all bundles, "BundleManifest.bytes", to "Root.ab", which is downloaded,
// and to "Player_Root.ab", which is shipped with the program.
//
// The file "bundles.json" in the content folder contains settings for the bundles that need other than the defaults:
//   {"items": [{"m_name": "PE.ab", "m_version": 3, "m_requiredBundleNames": ["Lang.ab"],
//              "m_requiredCodes": ["UnlPE"]}]}
#pragma once

#include <string>

namespace qorv {

// Must be called after PackContent, with the same folders. Throws if a required bundle is missing.
void WriteRootBundles(const std::string& a_folder, const std::string& a_out);

}  // namespace qorv
