#include "Device/GeoClueClient.h"

#include <stdexcept>
#include <string>
#include <utility>

#include <gio/gio.h>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"

namespace Lark::Device {

namespace {

constexpr char Service[] = "org.freedesktop.GeoClue2";
constexpr char ManagerPath[] = "/org/freedesktop/GeoClue2/Manager";
constexpr char ManagerInterface[] = "org.freedesktop.GeoClue2.Manager";
constexpr char ClientInterface[] = "org.freedesktop.GeoClue2.Client";
constexpr char LocationInterface[] = "org.freedesktop.GeoClue2.Location";
constexpr char Properties[] = "org.freedesktop.DBus.Properties";

constexpr guint32 ExactLevel = 8; // The best accuracy that the service has.

// Without the desktop's agent the service never answers.
constexpr int CallLimitInMilliseconds = 5000;
constexpr int StartLimitInMilliseconds = 60000; // The desktop may ask the user first.
constexpr int MillisecondsBetweenReadings = 1000;

using Reply = std::shared_ptr<GVariant>;

Reply Own(GVariant* value) { return value ? Reply(value, g_variant_unref) : nullptr; }

[[noreturn]] void Throw(GError* error)
{
    std::unique_ptr<GError, decltype(&g_error_free)> const owned(error, g_error_free);
    throw std::runtime_error(error->message);
}

std::string ReadPath(Reply const& value)
{
    if (!value || !g_variant_is_of_type(value.get(), G_VARIANT_TYPE_OBJECT_PATH))
        throw std::runtime_error("The answer has no path");
    return g_variant_get_string(value.get(), nullptr);
}

// The service knows no vertical accuracy.
LocationFix ReadFix(Reply const& properties)
{
    auto const read = [&](char const* name) {
        double number = 0;
        if (!g_variant_lookup(properties.get(), name, "d", &number))
            throw std::runtime_error(std::string("The position has no ") + name);
        return number;
    };
    return {
        .Latitude = read("Latitude"), .Longitude = read("Longitude"), .HorizontalAccuracy = float(read("Accuracy"))};
}

}

// A connection of its own to the system bus, with one operation at a time. When it closes, the service forgets the client.
class GeoClueClient::Bus final : public Trackable {
public:
    ~Bus()
    {
        g_cancellable_cancel(_cancellable);
        while (_isWaiting)
            g_main_context_iteration(_context, TRUE);
        if (_connection)
            g_dbus_connection_close(_connection, nullptr, nullptr, nullptr);
        g_clear_object(&_result);
        g_clear_object(&_connection);
        g_object_unref(_cancellable);
        g_main_context_unref(_context);
    }

    Task<> Connect()
    {
        GError* error = nullptr;
        std::unique_ptr<char, decltype(&g_free)> const address(
            g_dbus_address_get_for_bus_sync(G_BUS_TYPE_SYSTEM, nullptr, &error), g_free);
        if (!address)
            Throw(error);
        auto const flags = GDBusConnectionFlags(
            G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT | G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION);
        Begin([&] { g_dbus_connection_new_for_address(address.get(), flags, nullptr, _cancellable, OnResult, this); });
        co_await AwaitResult(CallLimitInMilliseconds);
        _connection = g_dbus_connection_new_for_address_finish(_result, &error);
        if (!_connection)
            Throw(error);
    }

    // Takes over the parameters. Returns the first value of the answer, if it has one.
    Task<Reply> Call(std::string path, char const* interface, char const* method, GVariant* parameters,
        char const* answerType, int limitInMilliseconds = CallLimitInMilliseconds)
    {
        Begin([&] {
            g_dbus_connection_call(_connection, Service, path.c_str(), interface, method, parameters,
                G_VARIANT_TYPE(answerType), G_DBUS_CALL_FLAGS_NONE, G_MAXINT, _cancellable, OnResult, this);
        });
        co_await AwaitResult(limitInMilliseconds);
        GError* error = nullptr;
        Reply const answer = Own(g_dbus_connection_call_finish(_connection, _result, &error));
        if (!answer)
            Throw(error);
        co_return g_variant_n_children(answer.get()) > 0 ? Own(g_variant_get_child_value(answer.get(), 0)) : nullptr;
    }

    Task<Reply> ReadAll(std::string path, char const* interface)
    {
        return Call(std::move(path), Properties, "GetAll", g_variant_new("(s)", interface), "(a{sv})");
    }

private:
    // An operation reports to the context that is the thread's default when it begins.
    template<typename Operation>
    void Begin(Operation const& operation)
    {
        g_clear_object(&_result);
        _isWaiting = true;
        g_main_context_push_thread_default(_context);
        operation();
        g_main_context_pop_thread_default(_context);
    }

    static void OnResult(GObject*, GAsyncResult* result, gpointer self)
    {
        auto& bus = *static_cast<Bus*>(self);
        bus._result = G_ASYNC_RESULT(g_object_ref(result));
        bus._isWaiting = false;
    }

    Task<> AwaitResult(int limitInMilliseconds)
    {
        double const end = MainLoop::Now() + limitInMilliseconds / 1000.0;
        while (_isWaiting) {
            if (MainLoop::Now() > end)
                throw std::runtime_error("No answer");
            co_await MainLoop::Delay(16);
            while (g_main_context_iteration(_context, FALSE)) {}
        }
    }

    GMainContext* const _context = g_main_context_new();
    GCancellable* const _cancellable = g_cancellable_new();
    GDBusConnection* _connection = nullptr;
    GAsyncResult* _result = nullptr;
    bool _isWaiting = false;
};

GeoClueClient::GeoClueClient(float updateDistance) : _bus(std::make_unique<Bus>())
{
    TaskUtils::Forget(Run(Purpose::Follow, updateDistance));
}

GeoClueClient::GeoClueClient(JustTry) : _bus(std::make_unique<Bus>())
{
    TaskUtils::Forget(Run(Purpose::Try, /*updateDistance=*/0));
}

GeoClueClient::~GeoClueClient() = default;

Task<> GeoClueClient::Run(Purpose purpose, float updateDistance)
{
    try {
        co_await _bus->Connect();
        std::string const client =
            ReadPath(co_await _bus->Call(ManagerPath, ManagerInterface, "GetClient", nullptr, "(o)"));
        auto const set = [&](char const* name, GVariant* value) {
            return _bus->Call(client, Properties, "Set", g_variant_new("(ssv)", ClientInterface, name, value), "()");
        };
        co_await set("DesktopId", g_variant_new_string("lark"));
        co_await set("RequestedAccuracyLevel", g_variant_new_uint32(ExactLevel));
        co_await set("DistanceThreshold", g_variant_new_uint32(guint32(updateDistance)));
        co_await _bus->Call(client, ClientInterface, "Start", nullptr, "()", StartLimitInMilliseconds);
        _status = LocationStatus::Running;

        // Each fix is an object of its own. Asking for the newest also tells when the service has gone or was switched off.
        for (std::string known = "/"; purpose == Purpose::Follow;
            co_await MainLoop::Delay(MillisecondsBetweenReadings)) {
            Reply const state = co_await _bus->ReadAll(client, ClientInterface);
            if (gboolean isActive = FALSE; g_variant_lookup(state.get(), "Active", "b", &isActive) && !isActive)
                throw std::runtime_error("It was switched off");
            std::string const newest = ReadPath(Own(g_variant_lookup_value(state.get(), "Location", nullptr)));
            if (newest != std::exchange(known, newest))
                _lastFix = ReadFix(co_await _bus->ReadAll(newest, LocationInterface));
        }
    } catch (std::runtime_error const& error) {
        if (purpose == Purpose::Follow)
            Log::Info(std::string("The desktop gives no position: ") + error.what());
        _status = LocationStatus::Failed;
    }
    _bus.reset();
}

}
