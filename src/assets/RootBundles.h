// The last step of packing: lists the bundles of a release in "BundleManifest.bytes", and puts that into "Root.ab" for
// the web and "Player_Root.ab" for the program's package.
//
// "bundles.json" in the content folder says what the files cannot, a row for each bundle where the defaults do not do:
//   {"items": [{"m_name": "PE.ab", "m_version": 3, "m_requiredBundleNames": ["Lang.ab"], "m_requiredCodes":
//   ["UnlPE"]}]}
#pragma once

#include <string>

namespace qorv {

// After PackContent, with the same folders. Throws when a bundle needs one that there is not.
void WriteRootBundles(const std::string& a_folder, const std::string& a_out);

}  // namespace qorv
