/*
 * Runs a script line by line and shares its steps between this process and child processes.
 * RunSteps reads the file and hands each line to Phones, which itself does the steps that choose,
 * kill, back up or restore a phone and sends the others to the process of the current phone. A
 * process starts with the first step that needs one. The first failure that isn't empty ends the
 * script and gets the path put before it. Phones is destroyed on each way out, which closes the
 * processes and removes temporary folders.
 */
#include "App/Scripting/Script.h"

#include "App/Scripting/Handset.h"
#include "App/Scripting/PhoneProcess.h"
#include "Device/SystemInfo.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <vector>

namespace Lark::App {

namespace fs = std::filesystem;

namespace {

// The data folder of a further phone: a new installation with the first phone's gallery. Empty on failure.
std::string MakeDataFolder(fs::path const& firstFolder)
{
    std::error_code error;
    // mkdtemp replaces the X's in this very string, so it has to be a mutable copy and holds the
    // real name afterwards.
    auto folder = (fs::temp_directory_path(error) / "lark-phone-XXXXXX").string();
    if (!mkdtemp(folder.data()))
        return {};
    fs::copy(firstFolder / "gallery", folder + "/gallery", fs::copy_options::recursive, error); // It may have none.
    return folder;
}

// The phones of one script. It does the steps that choose and kill them, and passes the others on.
class Phones {
public:
    ~Phones()
    {
        for (auto& [name, phone] : _phones) {
            // Waits until Lark has closed, so that it no longer writes into the folders removed
            // next. The first phone's own data stays, since it is the lasting folder of this
            // program.
            phone.Process.reset();
            std::error_code error;
            if (phone.HasBackup)
                fs::remove_all(phone.Backup(), error);
            if (!phone.IsFirst)
                fs::remove_all(phone.DataFolder, error);
        }
    }

    Failure Run(std::string const& line)
    {
        auto step = Step::Parse(line);
        if (!step)
            return "a quotation mark is missing";
        if (step->Verb().empty())
            return {};
        if (step->Verb() == "phone") {
            auto const name = step->TakeText();
            return name && step->IsAtEnd() ? Choose(*name) : "phone needs a name";
        }
        // A script that names no phone works on one called "1". A later "phone 1" comes back to
        // the same one.
        if (!_current)
            Choose("1");
        if (step->Verb() == "kill")
            return step->IsAtEnd() ? Kill() : "kill takes no arguments";
        if (step->Verb() == "backup") {
            if (!step->IsAtEnd())
                return "backup takes no arguments";
            // Set before copying, so that the destructor also removes a copy that was broken off.
            _current->HasBackup = true;
            return CopyFolder(_current->DataFolder, _current->Backup());
        }
        if (step->Verb() == "restore")
            return Restore(step->TakeText());

        // After a kill the process is missing too, so the next ordinary step starts Lark again.
        auto failure = _current->Process ? Failure() : StartProcess();
        if (failure.empty())
            failure = Send(line);
        // Stored only after sending: StartProcess replays the list, and would otherwise run this
        // line a second time in a new process.
        if (Handset::Knows(step->Verb()))
            _current->Settings.push_back(line);
        return failure;
    }

    Failure End()
    {
        for (auto& [name, phone] : _phones) {
            if (auto const failure = phone.Process ? phone.Process->End() : ""; !failure.empty())
                return "phone " + name + ": " + failure;
        }
        return {};
    }

private:
    struct Entry {
        std::string Label; // For its log.
        bool IsFirst = false;
        std::string DataFolder;
        bool HasBackup = false;
        std::vector<std::string> Settings; // The steps that have changed the device, which outlives a kill.
        std::optional<PhoneProcess> Process;

        // Beside the data folder rather than in it, so that a backup never contains itself.
        std::string Backup() const { return DataFolder + ".backup"; }
    };

    Failure Choose(std::string const& name)
    {
        auto const [entry, isNew] = _phones.try_emplace(name);
        // A map doesn't move its entries, so this pointer stays valid when more phones are added.
        _current = &entry->second;
        if (!isNew)
            return {};
        auto const firstFolder = Device::SystemInfo::Get().PersistentDataFolder();
        // The new entry is counted already, so a size of 1 means the first phone, whatever its
        // name.
        _current->IsFirst = _phones.size() == 1;
        _current->Label = _current->IsFirst ? "" : name;
        _current->DataFolder = _current->IsFirst ? firstFolder : MakeDataFolder(firstFolder);
        return _current->DataFolder.empty() ? "no data folder can be made for it" : "";
    }

    Failure Kill()
    {
        if (!_current->Process)
            return "Lark isn't running";
        _current->Process->Kill();
        _current->Process.reset();
        return {};
    }

    static Failure CopyFolder(std::string const& from, std::string const& to)
    {
        std::error_code error;
        // Files that the source lacks must not survive from an earlier state of the target.
        fs::remove_all(to, error);
        fs::copy(from, to, fs::copy_options::recursive, error);
        return error ? error.message() : "";
    }

    // Of this phone, or of another one.
    Failure Restore(std::optional<std::string> const& name)
    {
        auto const named = name ? _phones.find(*name) : _phones.end();
        if (name && named == _phones.end())
            return "there is no phone " + *name;
        auto const& source = name ? named->second : *_current;
        if (!source.HasBackup)
            return "there is no backup";
        // A running Lark could write over the restored files. The next step starts it on them.
        if (_current->Process)
            Kill();
        return CopyFolder(source.Backup(), _current->DataFolder);
    }

    Failure StartProcess()
    {
        _current->Process.emplace(_current->DataFolder, _current->Label);
        for (auto const& line : _current->Settings) {
            if (auto failure = Send(line); !failure.empty())
                return failure;
        }
        return {};
    }

    // As much time passes on the other phones as the step takes on this one.
    Failure Send(std::string const& line)
    {
        Failure ofOthers;
        // The phone waits in each tick until this callback returns. A step of 3 ticks thus runs 3
        // ticks on every other phone with a process, unless one of those fails.
        auto const own = _current->Process->Run(line, [&] {
            for (auto& [name, phone] : _phones) {
                if (&phone == _current || !phone.Process || !ofOthers.empty())
                    continue;
                if (auto const failure = phone.Process->RunTick(); !failure.empty())
                    ofOthers = "phone " + name + ": " + failure;
            }
        });
        return ofOthers.empty() ? own : ofOthers;
    }

    std::map<std::string, Entry> _phones;
    Entry* _current = nullptr;
};

// Answers what went wrong, and where.
Failure RunSteps(std::string const& path)
{
    std::ifstream file(path);
    if (!file)
        return path + ": can't be read";
    Phones phones;
    std::string line;
    // Empty lines and comments count too, so the number is the one that an editor shows.
    for (int number = 1; std::getline(file, line); ++number) {
        if (auto const failure = phones.Run(line); !failure.empty())
            return path + ":" + std::to_string(number) + ": " + failure;
    }
    auto const failure = phones.End();
    return failure.empty() ? "" : path + ": " + failure;
}

}

bool RunScript(std::string const& path)
{
    auto const failure = RunSteps(path);
    if (!failure.empty())
        std::fprintf(stderr, "%s\n", failure.c_str());
    return failure.empty();
}

}
