#pragma once
// Requests: agents ask each other for consent, as for the right of way at a crossing. Whoever takes part puts a
// receiver into the place's container and takes it out when it leaves; an agent that wants to go on asks all others
// there.

#include "engine/core/Object.h"

#include <any>
#include <functional>
#include <string>
#include <vector>

namespace foundation {

struct Request {
    std::string Type; // what is asked for, as "GiveWay"
    std::any Parameters;
    engine::Ref<engine::Object> Sender;
};

class IReceiver : public engine::Object {
public:
    virtual bool ConfirmRequest(const Request& request) = 0;
};

// Consents to everything when it has no function.
class RequestReceiver : public IReceiver {
public:
    explicit RequestReceiver(std::function<bool(const Request&)> confirm = {}) : _confirm(std::move(confirm)) {}
    bool ConfirmRequest(const Request& request) override { return !_confirm || _confirm(request); }

private:
    std::function<bool(const Request&)> _confirm;
};

class ReceiverContainer {
public:
    std::vector<engine::Ref<IReceiver>> receivers; // none twice

    // None is ignored.
    void AddReceiver(engine::Ref<IReceiver> receiver);
    void RemoveReceiver(engine::Ref<IReceiver> receiver) { std::erase(receivers, receiver); }
    void Clear() { receivers.clear(); }
};

} // namespace foundation
