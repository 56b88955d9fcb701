/*
 * Takes a language file from the scripted server to the saved copy and on to the texts shown. A
 * sync of the settings brings the wanted version, the service fetches that file, and a later
 * service starts from what was saved. Languages holds its state for the whole process, so it is
 * reset between services and at the end.
 */
#include "Lark/Shell/LocalizationService.h"

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TaskUtils.h"
#include "Device/SystemInfo.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Settings/SettingsFixture.h"
#include "Lark/Texts/Languages.h"
#include "Lark/Texts/ScriptLocalization.h"

using namespace Lark;
using namespace Lark::Texts;
using Testing::SettingsFixture;

TEST_CASE_FIXTURE(SettingsFixture, "A newer language file is fetched once, and a broken one is dropped")
{
    Languages::Reset();
    SetSettings(R"([{"Key":"language_version","Value":"7"}])");
    // Arrives as a successful answer, but isn't a language file: it must not be saved, and the
    // update stays due.
    Documents["/static/assets/language/7.txt"] = "<html>Sign in to the hotel's network</html>";
    std::string const path = Folder.Path + "/localization.csv";
    Settings::RemoteConfigManager remote({}, Core, ServerType::Local);
    Settings::AppSettingsService settings(
        std::make_unique<Settings::AppSettingsAPI>(MakeStore(Storage::AppDB::AppSettings)), remote);
    Run(settings.Sync());
    {
        Shell::LocalizationService service(settings, path);
        service.StartService();
        WaitFor([&] { return CountOf("/static/assets/language/7.txt") == 1; });
        // Leaves time for a wrong write to happen before its absence is checked.
        Run(TaskUtils::SafeDelay(20));
        CHECK_FALSE(IOUtils::FileExists(path));
        CHECK(service.ShouldUpdateLocalization());

        {
            // The server reads the documents while the test runs, so they change under its lock.
            std::lock_guard const lock(Mutex);
            // The file holds a backslash and an n, which the service turns into a line break.
            Documents["/static/assets/language/7.txt"] = "Term;en;de\nGroup;Flight\\nA;Flight\n";
        }
        Run(settings.Sync());
        WaitFor([&] { return !service.ShouldUpdateLocalization(); });
        CHECK(ScriptLocalization::Get("Group") == "Flight\nA");
        // The wanted version is still 7, so another sync must not raise this count.
        int const fetched = CountOf("/static/assets/language/7.txt");
        Run(settings.Sync());
        Run(TaskUtils::SafeDelay(20));
        CHECK(CountOf("/static/assets/language/7.txt") == fetched);
    }
    Languages::Reset();
    Shell::LocalizationService next(settings, path);
    next.StartService();
    next.TryChangeLanguage("DE");
    CHECK(ScriptLocalization::Get("Group") == "Flight");
    // Months count from 0, so 4 is May.
    CHECK(next.LanguageCulture().Months[4] == "Mai");
    Device::StandIn<Device::SimulatedSystemInfo> system;
    // No column has this language, so the choice falls back to English.
    system->LanguageCode = "xx";
    next.TryChangeLanguage("automatic");
    CHECK(Languages::Current() == "en");

    // A damaged copy is fetched again, and with it a language that only the server has.
    {
        std::lock_guard const lock(Mutex);
        Documents["/static/assets/language/7.txt"] = "Term;fr\nGroup;Partie\n";
    }
    CHECK(IOUtils::FileWrite(path, "\x01\x02"));
    Languages::Reset();
    Shell::LocalizationService mended(settings, path);
    // Chosen before the file is there; the choice must hold until the download brings French.
    mended.TryChangeLanguage("fr");
    mended.StartService();
    WaitFor([&] { return !mended.ShouldUpdateLocalization(); });
    CHECK(ScriptLocalization::Get("Group") == "Partie");
    Languages::Reset();
}
