/*
 * Checks how lists are paged and how pictures and privileges are cached, against servers scripted
 * in each test. The scripts step through fixed answers or count requests, which lets a test fail
 * chosen tries. The number of requests then shows whether an answer was fetched or came from
 * memory.
 */
#include <doctest/doctest.h>

#include "Lark/Api/ApiFixture.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Pager.h"
#include "Lark/Api/PrivilegesAPI.h"

using namespace Lark;
using namespace Lark::Api;
using Lark::Testing::ApiFixture;
using Lark::Testing::ReceivedRequest;
using Connection = Lark::Testing::ScriptedServer::Connection;

TEST_CASE("A list is fetched page by page until the server names no new cursor")
{
    // The second page repeats the item 4 and the cursor "a b". The item has to appear once in the
    // list, and a cursor that isn't new has to end it.
    std::vector<std::string> const pages{
        R"({"Success":true,"Data":[1,2,3,4],"Paging":{"Next":"a b"},"TotalCount":9})",
        R"({"Success":true,"Data":[4,5,6,7],"Paging":{"Next":"a b"}})",
    };
    std::size_t page = 0;
    // A third request would read past the end of pages, so the test depends on the pager stopping
    // after two.
    ApiFixture api([&](Connection& connection, ReceivedRequest const&) { connection.Answer(200, pages[page++]); });
    Pager<int> pager("posts", 4, 3, {{"kind", "media"}}, std::equal_to<>());
    int updates = 0;
    auto const listener = pager.OnDataUpdated.Add([&updates](std::vector<int> const&) { ++updates; });

    CHECK(pager.HasNext());
    auto const first = pager.Next();
    auto const second = pager.Next(); // The first one is on its way.
    CHECK(second.IsCompleted());
    ApiFixture::Run(first);
    CHECK(api.Server.Requests().back().Target == "/api/3/posts?limit=4&kind=media");
    CHECK(pager.TotalCount() == 9);
    CHECK(pager.HasNext());
    // With four items there, 3 doesn't call for another page and 4 does.
    CHECK(!pager.ShouldFetchMore(3));
    CHECK(pager.ShouldFetchMore(4));

    ApiFixture::Run(pager.Next());
    CHECK(api.Server.Requests().back().Target == "/api/3/posts?limit=4&cursor=a%20b&kind=media");
    CHECK(pager.Data() == std::vector<int>{1, 2, 3, 4, 5, 6, 7});
    // The second answer names no total, and the list has ended, so the count is the 7 items there
    // and no longer the 9 of the first answer.
    CHECK(pager.TotalCount() == 7);
    CHECK(!pager.HasNext());
    // At the end of the list Next completes without a request, so the server still has two.
    ApiFixture::Run(pager.Next());
    CHECK(api.Server.Requests().size() == 2);
    CHECK(updates == 2);

    // The 0 goes to the front, which makes eight items. 70 replaces the 7 at index 7, while index
    // 8 is past the end and 80 is dropped. 35 goes in before the 4, which makes nine, so 99 at
    // index 9 is dropped too.
    pager.AddItem(0);
    CHECK(!pager.AddOrReplaceItem(70, 7));
    CHECK(!pager.AddOrReplaceItem(80, 8));
    pager.InsertByPredicateOrLast(35, [](int item) { return item == 4; });
    pager.InsertAtIndex(99, 9);
    // Finding nothing above 80 shows that 99 never got in. Without the 5 and the 1 at index 1,
    // seven items are left.
    CHECK(pager.RemoveAll([](int item) { return item > 80; }) == 0);
    CHECK(pager.RemoveItem(5));
    pager.RemoveItemAtIndex(1);
    CHECK(pager.Data() == std::vector<int>{0, 2, 3, 35, 4, 6, 70});
    CHECK(pager.TotalCount() == 7);
    // An index past the end gives a default value, here 0.
    CHECK(pager.GetItemByIndex(20) == 0);
}

TEST_CASE("A failed page ends a list and keeps what is there")
{
    std::atomic<int> count = 0;
    ApiFixture api([&count](Connection& connection, ReceivedRequest const&) {
        // The failing answer has the same body as the good one, so a size of 1 below shows that
        // the data of a 500 isn't added.
        connection.Answer(++count == 1 ? 200 : 500, R"({"Success":true,"Data":[1],"Paging":{"Next":"a"}})");
    });
    Pager<int> pager("posts", 4, 2);
    ErrorPtr error;
    auto const listener = pager.OnError.Add([&error](ErrorPtr const& newError) { error = newError; });
    ApiFixture::Run(pager.Next());
    ApiFixture::Run(pager.Next());
    CHECK(error->StatusCode == 500);
    CHECK(pager.HasError());
    CHECK(!pager.HasNext());
    CHECK(pager.Data().size() == 1);
    // A blank path has no pages at all, not even a first one.
    CHECK(!Pager<int>(" ", 4, 2).HasNext());
}

TEST_CASE("Pictures are asked for once, and a confirmation is tried again")
{
    std::atomic<int> count = 0;
    ApiFixture api([&count](Connection& connection, ReceivedRequest const& request) {
        // Only a POST raises the count, since && stops at the method for a GET. The first two are
        // dropped and the third is answered.
        if (request.Method == "POST" && ++count < 3)
            connection.Close();
        else
            connection.Answer(200, R"({"Success":true,"Data":{"Url":"https://a/b.jpg"}})");
    });
    using namespace Api::AssetAPI;
    using Api::AssetType;
    ResetAll();
    CHECK(ApiFixture::Run(GetAsset(42, AssetType::Avatar)).Value().Url == "https://a/b.jpg");
    CHECK(ApiFixture::Run(GetAsset(42, AssetType::Avatar)).Value().Url == "https://a/b.jpg");
    CHECK(api.Server.Requests().size() == 1);
    // The last argument goes past the cache, so a second request is made although the picture is
    // there.
    CHECK(!ApiFixture::Run(GetAsset(42, AssetType::Avatar, true)).HasError());
    CHECK(api.Server.Requests().size() == 2);
    CHECK(api.Server.Requests().back().Target == "/api/3/user/42/asset/Avatar");
    CHECK(ApiFixture::Run(GetAsset(0, AssetType::Cover)).Error() == Error::InvalidParameters());
    CHECK(ApiFixture::Run(Delete(42, AssetType::None)) == Error::InvalidParameters());

    // One call makes up to three tries by itself: two lost connections don't show in its result.
    CHECK(!ApiFixture::Run(ConfirmAssetUpload(42, AssetType::Cover)).HasError());
    CHECK(count == 3);
    CHECK(api.Server.Requests().back().Target == "/api/3/user/42/asset/Cover/confirmupload");
    CHECK(api.Server.Requests().back().Body == "waitForCompletion=True");
}

TEST_CASE("Privileges are asked for until there is an answer")
{
    std::atomic<int> count = 0;
    ApiFixture api([&count](Connection& connection, ReceivedRequest const&) {
        // The 500 isn't kept, so the second fetch asks again; the third is served from memory,
        // which leaves the count at 2. Of two privileges with one name the later wins, hence the
        // note "2", and the case of a name matters.
        connection.Answer(++count == 1 ? 500 : 200,
            R"({"Success":true,"Data":[{"name":"DEVELOPER","notes":"1"},{"name":"DEVELOPER","notes":"2"}]})");
    });
    PrivilegesAPI::ResetAll();
    CHECK(ApiFixture::Run(PrivilegesAPI::FetchUserPrivilegeSet(7, false)).Value().Lookup("DEVELOPER") == nullptr);
    CHECK(ApiFixture::Run(PrivilegesAPI::FetchUserPrivilegeSet(7, false)).Value().Lookup("DEVELOPER")->Notes == "2");
    CHECK(ApiFixture::Run(PrivilegesAPI::FetchUserPrivilegeSet(7, false)).Value().Lookup("developer") == nullptr);
    CHECK(count == 2);
}
