/*
 * Takes the service container through its whole life: registration, lookup by interface, update,
 * refresh and disposal. The two greeters differ in what they answer, which shows the one a lookup
 * has found, and Danish writes to a log, which shows the order of the calls.
 */
#include <doctest/doctest.h>

#include <stdexcept>

#include "Lark/Base/Services.h"

using namespace Lark;

namespace {

class IGreeter : public IAppService {
public:
    virtual std::string Greet() const = 0;
};

class Danish final : public IGreeter, public IUpdate, public IRefresh, public IDisposable {
public:
    explicit Danish(std::string* log) : _log(log) {}
    // Writes through the pointer at the very end, so the log must outlive the service.
    ~Danish() override { *_log += "gone "; }

    std::string Greet() const override { return "hej"; }
    void Update() override { *_log += "update "; }
    void Refresh(bool forceRefresh) override { *_log += forceRefresh ? "refresh! " : "refresh "; }
    void Dispose() override { *_log += "dispose "; }

    // Nothing here calls it directly: that Greetings falls from 7 to 0 shows that
    // Services::Dispose does.
    static void ResetAll() { Greetings = 0; }
    static inline int Greetings = 7;

private:
    std::string* _log;
};

class Spanish final : public IGreeter {
public:
    std::string Greet() const override { return "hola"; }
};

}

TEST_CASE("A service is found by its own type and by what it implements")
{
    CHECK(Services::Get<IGreeter>() == nullptr);
    std::string log;
    auto& services = Services::Initialize();
    CHECK(&Services::Initialize() == &services);

    services.Register(std::make_shared<Danish>(&log));
    services.Register(std::make_shared<Spanish>());
    CHECK(Services::Get<IGreeter>()->Greet() == "hej"); // The one registered first.
    services.Register<IGreeter>(std::make_shared<Spanish>());
    CHECK(Services::Get<IGreeter>()->Greet() == "hola"); // Registered as just that.
    CHECK(Services::Get<IUpdate>() != nullptr);
    CHECK(Services::Get<std::runtime_error>() == nullptr);

    // IGreeter is taken since the explicit registration above. The refused object has no other
    // holder and is destroyed at once.
    services.Register<IGreeter>(std::make_shared<Danish>(&log));
    CHECK(log == "gone "); // Refused.
    CHECK(Services::Get<IGreeter>()->Greet() == "hola");
    // Takes away the explicit registration, and the lookup falls back to the first service that
    // implements the interface.
    services.Unregister<IGreeter>();
    CHECK(Services::Get<IGreeter>()->Greet() == "hej");

    log.clear();
    services.Update();
    services.Refresh(true);
    Services::Dispose();
    // Dispose runs while the object is still whole, its destructor after that.
    CHECK(log == "update refresh! dispose gone ");
    CHECK(Danish::Greetings == 0);
    CHECK(Services::Instance() == nullptr);
    CHECK(Services::Get<IGreeter>() == nullptr);
}
