// Installs the AssetPort, through which lower layers access AssetFactory and AssetCacher. Called when either of these
// is created.
#pragma once

namespace qorv {

void InstallAssets();

}  // namespace qorv
