// Lets code that knows assets and languages by the AssetPort and the LocalePort only reach the asset factory, the asset
// cache and the current language. The first two call it when they are made.
#pragma once

namespace qorv {

void InstallAssets();

}  // namespace qorv
