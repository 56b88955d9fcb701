/*
 * Answers HTTP requests from a list of routes on top of one database. Handle is the outer layer:
 * it calls Do, wraps the result in JSON or turns an exception into an error body, and logs the
 * call with secrets masked. Do finds the route and then, under the mutex and in one transaction,
 * looks up the session, reads the fields, runs the handler and commits. Events go out after the
 * commit, and slower work follows once the mutex is free. Anything thrown earlier skips the
 * commit.
 */
#include "Backend/Api.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstring>

#include <fmt/format.h>
#include <unicode/utf8.h>

#include "Backend/Secrets.h"
#include "Backend/Time.h"
#include "Core/IOUtils.h"
#include "Core/Log.h"

namespace Lark::Backend {

namespace {

// There is at least one part, even for an empty text, and empty parts are kept: "a,,b" gives
// three. FindRoute relies on this when it looks at the last segment of a route.
std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    while (true) {
        size_t const end = text.find(separator);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + 1);
    }
}

// The whole text has to be the number: nothing comes back for "", "12a", " 12" or a value too
// large for the type.
template<typename Number>
std::optional<Number> ParseWhole(std::string_view text)
{
    Number number = 0;
    auto const [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

int64_t NeedNumber(std::string_view text, std::string_view name)
{
    auto const number = ToNumber(text);
    if (!number)
        throw Refusal::BadInput(fmt::format("{} is no number", name));
    return *number;
}

// A missing field and an empty one look the same to the callers.
std::string Find(Fields const& fields, std::string_view name)
{
    auto const found = fields.find(name);
    return found == fields.end() ? "" : found->second;
}

// How many characters the pattern of a segment fixes, or nothing when it doesn't fit.
std::optional<size_t> MatchSegment(std::string_view pattern, std::string_view text, Fields& values)
{
    // The placeholder has to end the segment, since its last character is cut off as the closing
    // brace. For "user{id}" and "user7" this stores id = "7" and returns 4. A segment without a
    // placeholder gets one more than its length, so "user7" itself would return 6 and win.
    size_t const brace = pattern.find('{');
    std::string_view const fixed = pattern.substr(0, brace);
    if (brace == std::string_view::npos)
        return pattern == text ? std::optional(fixed.size() + 1) : std::nullopt;
    // A placeholder never matches an empty text.
    if (!text.starts_with(fixed) || text.size() == fixed.size())
        return std::nullopt;
    values[std::string(pattern.substr(brace + 1, pattern.size() - brace - 2))] = text.substr(fixed.size());
    return fixed.size();
}

bool IsText(std::string_view bytes)
{
    // Bytes from 128 up pass, so UTF-8 counts as text even when it is cut in the middle of a
    // character.
    return std::none_of(bytes.begin(), bytes.end(),
        [](unsigned char letter) { return letter < ' ' && letter != '\n' && letter != '\r' && letter != '\t'; });
}

// Tokens are kept as digests only, so that the file of the server opens no session.
int64_t FindSession(Database& database, std::string const& key)
{
    return database.SelectInt("SELECT UserId FROM Sessions WHERE Key = ?", key);
}

// What calls with a key were answered, since the answers may have got lost.
constexpr char const* AnswersTable = R"(
    CREATE TABLE IF NOT EXISTS Answers (
        UserId INTEGER, Key TEXT, -- The golfer's key and the call that it came with.
        Time INTEGER, Status INTEGER, Data TEXT, PRIMARY KEY (UserId, Key)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS AnswersByTime ON Answers (Time);
)";

std::optional<Answer> FindAnswer(Database& database, int64_t userId, std::string const& key)
{
    Row const row = database.SelectOne("SELECT Status, Data FROM Answers WHERE UserId = ? AND Key = ?", userId, key);
    if (!row)
        return {};
    Answer answer(Parse(row.Text("Data")));
    answer.Status = int(row.Int("Status"));
    return answer;
}

void KeepAnswer(Database& database, int64_t userId, std::string const& key, Answer const& answer)
{
    constexpr int64_t lifetime = 35 * 24 * 3600; // Longer than phones keep what wasn't sent.
    // Old rows go whenever a new one comes, so the table needs no other cleaning. The index on
    // Time finds them without reading all rows.
    database.Execute("DELETE FROM Answers WHERE Time < ?", UnixNow() - lifetime);
    // A plain INSERT will do, because Do has looked for this key in the same transaction and found
    // none.
    database.Execute("INSERT INTO Answers VALUES (?, ?, ?, ?, ?)", userId, key, UnixNow(), answer.Status,
        boost::json::serialize(answer.Data));
}

// Pages and files are left out: secrets are found in forms and JSON only.
std::string ForLog(std::string const& body, std::string_view contentType)
{
    constexpr size_t longest = 1000;
    std::string const start = body.substr(0, longest);
    if (!IsText(start) || contentType.starts_with("text/"))
        return fmt::format("({} bytes)", body.size());
    // A value that runs past the cut is masked up to the end of the excerpt. A body of 2500 bytes
    // is logged as its first 1000 and "... (2500 bytes)".
    return MaskSecrets(start) + (body.size() > longest ? fmt::format("... ({} bytes)", body.size()) : "");
}

}

std::optional<int64_t> ToNumber(std::string_view text) { return ParseWhole<int64_t>(text); }

std::optional<double> ToDecimal(std::string_view text)
{
    auto const number = ParseWhole<double>(text);
    // from_chars also reads "inf" and "nan", which must not get into calculations.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

int64_t Request::Id(std::string_view name) const
{
    auto const number = ToNumber(PathText(name));
    // An ID that is no number names nothing that exists, so this is answered as not found rather
    // than as bad input.
    if (!number)
        throw Refusal::NotFound(std::string(name));
    return *number;
}

// For "me" this is 0 when nobody is signed in, which can happen on routes that don't demand it.
int64_t Request::Golfer(std::string_view name) const { return PathText(name) == "me" ? UserId : Id(name); }

// The name must be a placeholder of the route: the result of find is used unchecked. FindRoute has
// filled in all of them.
std::string const& Request::PathText(std::string_view name) const { return PathValues.find(name)->second; }
std::string Request::FormText(std::string_view name) const { return Find(Form, name); }
std::string Request::QueryText(std::string_view name) const { return Find(Query, name); }
int64_t Request::QueryNumber(std::string_view name, int64_t fallback) const
{
    std::string const text = QueryText(name);
    // Only a missing or empty value gets the fallback. One that is no number is refused.
    return text.empty() ? fallback : NeedNumber(text, name);
}

std::vector<int64_t> Request::QueryNumbers(std::string_view name) const
{
    std::vector<int64_t> numbers;
    for (std::string const& text : Split(QueryText(name), ',')) {
        // Stray commas do no harm: "3,,5," gives 3 and 5, and a missing value gives an empty list.
        if (!text.empty())
            numbers.push_back(NeedNumber(text, name));
    }
    return numbers;
}

int64_t Request::Limit(int64_t fallback, int64_t most) const
{
    // The fallback is clamped too. With most = 100, a limit of 0 becomes 1 and 500 becomes 100.
    // The range is valid only if most is at least 1.
    return std::clamp<int64_t>(QueryNumber("limit", fallback), 1, most);
}

bool Request::QueryFlag(std::string_view name) const
{
    std::string const text = QueryText(name);
    return text == "True" || text == "true" || text == "1";
}

Json Request::Body() const
{
    try {
        return Parse(Bytes);
    } catch (std::exception const& error) {
        // Without this, a malformed body would reach Handle as an ordinary exception and be
        // answered as a server error.
        throw Refusal::BadInput(std::string("The body is no JSON: ") + error.what());
    }
}

std::string Request::Address(std::string const& path) const
{
    // Full addresses and empty paths stay as they are. Only a relative path gets the root put
    // before it.
    return path.empty() || path.find("://") != std::string::npos ? path : Server.StaticRoot + path;
}

Api::Api(Database& database, Surroundings surroundings, EventSink sendEvent)
    : _database(database), _surroundings(std::move(surroundings)), _sendEvent(std::move(sendEvent))
{
    _database.ExecuteScript(AnswersTable);
}

void Api::Add(std::string_view method, std::string_view pattern, Access access, Handler handler)
{
    // Split just as Do splits the path of a request, so that FindRoute can compare segment by
    // segment.
    _routes.push_back({std::string(method), Split(pattern, '/'), access, std::move(handler)});
}

Api::Route const* Api::FindRoute(std::string const& method, std::vector<std::string> const& path, Fields& values) const
{
    // The fitting route with the most fixed characters wins, whatever the order of adding; among
    // equals it is the one added first. For "rounds/me", the route "rounds/me" scores 1 + 7 + 3 =
    // 11 and "rounds/{id}" 1 + 7 + 0 = 8.
    Route const* best = nullptr;
    size_t bestFixed = 0;
    for (Route const& route : _routes) {
        // A last segment such as "{path...}" takes all that is left of the path, but there must be
        // at least one segment for it.
        bool const takesRest = route.Segments.back().ends_with("...}");
        if (route.Method != method
            || (takesRest ? path.size() < route.Segments.size() : path.size() != route.Segments.size()))
            continue;
        // Collected per route, so that one that fails halfway leaves nothing in values.
        Fields found;
        // Starts at 1 so that a route of placeholders alone still beats the initial 0.
        size_t fixed = 1;
        bool fits = true;
        for (size_t i = 0; fits && i < route.Segments.size(); ++i) {
            if (takesRest && i + 1 == route.Segments.size()) {
                std::string_view const name = route.Segments[i];
                std::string rest = path[i];
                for (size_t j = i + 1; j < path.size(); ++j)
                    rest += "/" + path[j];
                // The brace in front and the four characters at the end are cut off: "{path...}"
                // becomes "path". For "files/{path...}" and "files/a/b" its value is "a/b".
                found[std::string(name.substr(1, name.size() - 5))] = rest;
                break;
            }
            auto const match = MatchSegment(route.Segments[i], path[i], found);
            fits = match.has_value();
            fixed += match.value_or(0);
        }
        if (fits && fixed > bestFixed) {
            best = &route;
            bestFixed = fixed;
            values = std::move(found);
        }
    }
    return best;
}

int64_t Api::UserOf(std::string const& token)
{
    // The database is shared with Do, which holds the same mutex while it works.
    std::lock_guard const lock(_mutex);
    return FindSession(_database, Digest(token));
}

std::vector<std::string> Api::ListCalls() const
{
    std::vector<std::string> calls;
    for (Route const& route : _routes)
        calls.push_back(fmt::format("{} {}", route.Method, fmt::join(route.Segments, "/")));
    return calls;
}

Answer Api::Do(HttpRequest const& request)
{
    size_t const question = request.Target.find('?');
    std::string const path = request.Target.substr(0, question);
    std::vector<std::string> segments = Split(path, '/');
    // Decoded only after splitting, so that an encoded slash stays within its segment.
    for (std::string& segment : segments)
        segment = DecodePercent(segment);

    Fields values;
    // The routes are read without the mutex, so they have to be added before calls are handled.
    Route const* const route = FindRoute(request.Method, segments, values);
    if (!route)
        throw Refusal::NotFound(request.Method + " " + path);

    Request call{.Db = _database,
        .Server = _surroundings,
        .Method = request.Method,
        .PathValues = std::move(values),
        .Bytes = request.Body,
        .Token = request.Token,
        .SessionKey = Digest(request.Token)};
    // Declared before the transaction and therefore released after it when something throws: no
    // other call gets in while a transaction is open.
    std::unique_lock lock(_mutex);
    Transaction transaction(_database);
    call.UserId = FindSession(_database, call.SessionKey);
    _database.SetCaller(call.UserId);
    if (route->Rights == Access::SignedIn && call.UserId == 0)
        throw Refusal::SignedOut();
    // A placeholder named "me" restricts a route to the golfer's own data. For user 7, "me" is
    // turned into "7", "7" passes and "8" is forbidden.
    if (auto const me = call.PathValues.find("me"); me != call.PathValues.end()) {
        if (me->second == "me")
            me->second = std::to_string(call.UserId);
        if (me->second != std::to_string(call.UserId))
            throw Refusal::Forbidden("This belongs to another golfer");
    }
    if (question != std::string::npos)
        call.Query = ParseFields(std::string_view(request.Target).substr(question + 1));
    // Only the start is compared, since a charset may follow.
    if (request.ContentType.starts_with("application/x-www-form-urlencoded"))
        call.Form = ParseFields(request.Body);
    // A record with such a text could never be read again.
    for (Fields const* fields : {&call.PathValues, &call.Query, &call.Form}) {
        for (auto const& [name, value] : *fields) {
            // Percent escapes can bring in any byte, so the decoded values are what has to be
            // checked.
            if (!IsUtf8(value) || value.find('\0') != std::string::npos)
                throw Refusal::BadInput("A value is no text");
        }
    }

    bool const hasKey = route->Rights == Access::SignedIn && request.Method == "POST" && !request.Key.empty();
    // The target is part of the digest, so the same key sent to another address, or with another
    // query, counts as a different call.
    std::string const key = hasKey ? Digest(request.Key + " " + request.Target) : "";
    // A repeated call gets its first answer again without running the handler, so nothing is
    // changed twice and no events are sent.
    if (auto known = hasKey ? FindAnswer(_database, call.UserId, key) : std::nullopt)
        return *std::move(known);

    for (auto const& step : _beforeCall)
        step(call);
    Answer answer = route->Do(call);
    if (request.Method != "GET") {
        // Still before the commit, so what these steps write stands or falls with the change
        // itself.
        for (auto const& step : _afterChange)
            step(call);
    }
    // Only status and data are stored, so an answer with its own content type or with paging
    // couldn't be restored by FindAnswer. The row is committed together with the change: there is
    // never one without the other.
    if (hasKey && answer.ContentType.empty() && !answer.Paging)
        KeepAnswer(_database, call.UserId, key, answer);
    transaction.Commit();
    // After the commit, so that nobody hears of a change that didn't last, and still under the
    // mutex, so that events keep the order of the changes.
    for (GolferEvent const& event : call.Events)
        _sendEvent(event);
    lock.unlock(); // The rest may take its time.
    // These run without the mutex and can't undo anything: if one throws, the caller gets an error
    // although the change is committed.
    for (auto const& action : call.WhenDone)
        action();
    if (!answer.File.empty()) {
        auto content = IOUtils::FileRead(answer.File);
        if (!content)
            throw Refusal::NotFound("File");
        answer.Bytes = *std::move(content);
    }
    return answer;
}

HttpAnswer Api::Handle(HttpRequest const& request)
{
    auto const start = std::chrono::steady_clock::now();
    // The same RequestId goes into error bodies and the log, which lets a reported error be found
    // there.
    HttpAnswer answer{
        .ContentType = "application/json", .RequestId = MakeToken().substr(0, 12), .Timestamp = UnixNow()};
    auto const fail = [&](int status, int code, int subCode, std::string const& message,
                          std::string const& actor = {}) {
        answer.Status = status;
        answer.Body = boost::json::serialize(JsonObject{{"Error",
            JsonObject{{"Message", message}, {"Code", code}, {"SubCode", subCode}, {"StatusCode", status},
                {"Severity", 2}, {"RequestId", answer.RequestId}, {"Actor", actor}}}});
    };

    try {
        Answer result = Do(request);
        answer.Status = result.Status;
        if (!result.ContentType.empty()) {
            answer.ContentType = result.ContentType;
            answer.Body = std::move(result.Bytes);
        } else if (request.Target.starts_with("gateway/")) {
            JsonObject envelope{{"Data", std::move(result.Data)}};
            if (result.Paging)
                envelope["Paging"] = JsonObject{{"Cursor", result.Paging->Next},
                    {"PreviousUrl", result.Paging->Previous}, {"TotalCount", result.TotalCount}};
            answer.Body = boost::json::serialize(envelope);
        } else {
            JsonObject envelope{{"Success", true}, {"Timestamp", answer.Timestamp}, {"Data", std::move(result.Data)}};
            if (result.Paging) {
                envelope["Paging"] = JsonObject{{"Next", result.Paging->Next}, {"Previous", result.Paging->Previous},
                    {"FocusId", result.Paging->FocusId}};
                envelope["TotalCount"] = result.TotalCount;
            }
            answer.Body = boost::json::serialize(envelope);
        }
    } catch (Refusal const& refusal) {
        fail(refusal.Status, refusal.Code, refusal.SubCode, refusal.what(), refusal.Actor);
    } catch (std::exception const& error) {
        Log::Error(fmt::format("{} {}: {}", answer.RequestId, request.Method, error.what()));
        // The caller learns no details of an unexpected exception. They are in the log under the
        // RequestId.
        fail(500, 10001, 500, "Server error");
    }

    auto const duration =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
    Log::Info(fmt::format("{} {} {} {} -> {} {} ms {}", answer.RequestId, request.Method, MaskSecrets(request.Target),
        ForLog(request.Body, request.ContentType), answer.Status, duration.count(),
        ForLog(answer.Body, answer.ContentType)));
    return answer;
}

std::string MaskSecrets(std::string text)
{
    static constexpr std::array names{"password", "token", "accesstoken", "oldpassword", "newpassword", "signature",
        "code", "code_verifier", "joincode", "gamecode", "viewcode"};
    // Names are compared in this copy and the output is taken from the original. Both have the
    // same length, so one position serves for both.
    std::string lower = text;
    std::transform(
        lower.begin(), lower.end(), lower.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });

    std::string masked;
    size_t position = 0;
    while (position < text.size()) {
        // A name counts only where a word starts: "zipcode=1" stays, while "token=abc&x=1" becomes
        // "token=***&x=1".
        bool const isStart = position == 0 || !std::isalnum(static_cast<unsigned char>(text[position - 1]));
        size_t valueStart = 0;
        char const* ends = nullptr;
        for (std::string_view const name : names) {
            if (!isStart || lower.compare(position, name.size(), name) != 0)
                continue;
            size_t const after = position + name.size();
            // The character after the name decides the form: "=" in queries and forms, ":" in a
            // segment of a path, a quotation mark in JSON. It also keeps "code" from matching the
            // start of "code_verifier". The characters in ends finish the value.
            if (lower.compare(after, 1, "=") == 0) {
                valueStart = after + 1;
                ends = "&\" ";
            } else if (position > 0 && text[position - 1] == '/' && lower.compare(after, 1, ":") == 0) {
                valueStart = after + 1;
                ends = "/? ";
            } else if (lower.compare(after, 1, "\"") == 0) {
                // JSON may have spaces on both sides of the colon.
                size_t const colon = lower.find_first_not_of(' ', after + 1);
                size_t const quote = colon == std::string::npos ? colon : lower.find_first_not_of(' ', colon + 1);
                if (quote != std::string::npos && lower[colon] == ':' && lower[quote] == '"') {
                    valueStart = quote + 1;
                    ends = "\"";
                }
            }
        }
        // A found value starts behind its name, so 0 can stand for none.
        if (!valueStart) {
            masked += text[position++];
            continue;
        }
        masked.append(text, position, valueStart - position);
        masked += "***";
        // The character after a backslash is skipped, so an escaped quotation mark doesn't end the
        // value early. The one that does end it is copied in the next round.
        for (position = valueStart; position < text.size() && !std::strchr(ends, text[position]); ++position)
            position += text[position] == '\\';
    }
    return masked;
}

bool IsUtf8(std::string_view text)
{
    size_t position = 0;
    UChar32 character = 0;
    // U8_NEXT moves the position on and gives a negative character for malformed bytes, which ends
    // the loop. An empty text is valid.
    while (position < text.size() && character >= 0)
        U8_NEXT(text.data(), position, text.size(), character);
    return character >= 0;
}

std::string DecodePercent(std::string_view text)
{
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned code = 0;
        char const* const digits = text.data() + i + 1;
        // Both digits have to be there and be hexadecimal, otherwise the percent sign is kept as
        // it is: "%41" becomes "A", but "%4" and "%zz" stay. The result isn't decoded again, so
        // "%2541" gives "%41".
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            decoded += char(code);
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

Fields ParseFields(std::string_view text)
{
    Fields fields;
    for (std::string const& pair : Split(text, '&')) {
        if (pair.empty())
            continue;
        // A pair without an equals sign becomes a name with an empty value.
        size_t const equals = std::min(pair.find('='), pair.size());
        std::string value = pair.substr(std::min(equals + 1, pair.size()));
        // Has to come before the decoding, or an encoded plus would turn into a space as well:
        // "a+b%2Bc" gives "a b+c".
        std::replace(value.begin(), value.end(), '+', ' ');
        // When a name occurs more than once, the last value stays.
        fields[DecodePercent(std::string_view(pair).substr(0, equals))] = DecodePercent(value);
    }
    return fields;
}

}
