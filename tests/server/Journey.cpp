#include "server/Journey.h"

#include "assets/AssetFactory.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"

namespace qorv {

Journey::Journey(const LocalServer::Options& a_server) : server(a_server) {
  clock.SetUtc(now);
  Network::SetKind(NetworkKind::Local);
  Display::SetSize(1136, 640);
  Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
  Content::SetFolder("content");
  AssetFactory::Instance();
  Scenes::Load("MainMenu");
  TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Game()->Player; });
  TestGameServer::Pass(5);
}

}  // namespace qorv
