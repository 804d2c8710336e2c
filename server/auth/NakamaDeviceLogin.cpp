/*
 * Sends the device id, together with the Morvik id, to the server to obtain a session. DeviceId
 * refuses an empty id, so no request goes out without one.
 */
#include "server/auth/NakamaDeviceLogin.h"

#include "server/auth/PreferredIdStore.h"
#include "server/core/session/NakamaDeviceId.h"

namespace server {

// The identity service is checked before the settings, because members are initialized in the
// order of their declaration.
NakamaDeviceLogin::NakamaDeviceLogin(std::shared_ptr<const NakamaSettingsAsset> settings,
                                     std::shared_ptr<sdk::IIdentityService> identityService)
    : identityService_(base::Given(std::move(identityService), "identityService")),
      settings_(base::Given(std::move(settings), "settings")) {}

std::string NakamaDeviceLogin::DeviceId() const {
  const std::string id = NakamaDeviceId::Get(*settings_, *identityService_);
  if (id.empty()) throw MissingDeviceIdException(settings_->useStickyId, "settings");
  return id;
}

base::FreeTask<SessionRef> NakamaDeviceLogin::AuthenticateAsync(std::shared_ptr<INakamaApiClient> client,
                                                                base::CancellationToken token) const {
  base::Given(client.get(), "client");
  const std::string deviceId = DeviceId(), morvikId = identityService_->GetMorvikId();
  const auto preferring = std::dynamic_pointer_cast<IPreferredIdDeviceAuthClient>(client);
  // PreferredIdStore is asked only in the first branch. For a client that lacks the interface the
  // cast above yields null, and no id is minted.
  const base::SharedTask<SessionRef> signingIn =
      preferring
          ? preferring->AuthenticateDeviceWithPreferredIdAsync(deviceId, morvikId, PreferredIdStore::GetOrMint(), token)
          : client->AuthenticateDeviceAsync({.deviceId = deviceId, .morvikId = morvikId}, token);
  co_return co_await signingIn;
}

}  // namespace server
