// Lets the inner code, which knows assets by the AssetPort only, reach the asset factory and the asset cache. Both call
// it when they are made.
#pragma once

namespace qorv {

void InstallAssets();

}  // namespace qorv
