#pragma once

#include <memory>

#include "app/contract/extended_behaviour.h"
#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "framework/core/kernel/call_delayer.h"
#include "framework/core/kernel/main_thread_dispatcher.h"
#include "net/transport/network_monitor.h"
#include "platform/scene/handle.h"

namespace Brannick::App {

// Once a frame, runs the actions that other threads have passed to the main thread. This component
// is in the loading scene and lives for the whole run.
class Dispatcher : public ExtendedBehaviour {
 public:
  // Jobs may keep the dispatcher after this component has been destroyed, but it then refuses all
  // actions.
  const std::shared_ptr<Ostrel::Core::Threading::MainThreadDispatcher>& Shared() const {
    return _dispatcher;
  }

  void OnUpdate() override { _dispatcher->RunQueuedActions(); }
  void OnDestroyed() override { _dispatcher->ShutDown(); }

 private:
  const std::shared_ptr<Ostrel::Core::Threading::MainThreadDispatcher> _dispatcher =
      std::make_shared<Ostrel::Core::Threading::MainThreadDispatcher>();
};

// Calls actions later on the main thread, after a delay in real time. Can be used on any thread.
class CallDelayer final : public Ostrel::Core::ICallDelayer {
 public:
  CallDelayer(Platform::Component& runner,
              std::shared_ptr<Ostrel::Core::Threading::MainThreadDispatcher> dispatcher)
      : _runner(&runner), _dispatcher(std::move(dispatcher)) {}

  bool TryToDelayCall(int32_t delayInMilliseconds, Base::Callback<void()> actionToCall) override;

 private:
  const Platform::Handle<Platform::Component> _runner;
  const std::shared_ptr<Ostrel::Core::Threading::MainThreadDispatcher> _dispatcher;
};

// Lets requests block the player's input. Does nothing before the main scene exists.
class NetworkRequestQueueBlocker : public SceneObject, public Net::INetworkRequestQueueBlocker {
 public:
  void Block(const Net::INetworkRequest& request) override;
  void Unblock(const Net::INetworkRequest& request) override;
  bool IsBlocking() const override;
};

}  // namespace Brannick::App
