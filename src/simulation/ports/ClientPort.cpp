#include "simulation/ports/ClientPort.h"

#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"

namespace qorv {

static ClientPort* s_port = nullptr;

void ClientPort::HandleQorvEventMissionEvent(ServerShared::EventParticipant& a_event) {
  if (Game() && Game()->Player) Game()->Player->HandleQorvEventMissionEvent(a_event);
}

ClientPort* ClientPort::Installed() {
  return s_port;
}
void ClientPort::Install(ClientPort* a_port) {
  s_port = a_port;
}

}  // namespace qorv
