// The links that open the game.
#include "fuzz/target.h"
#include "model/account/link_contents.h"

namespace Vantrell::Fuzz {

namespace {

std::vector<Bytes> SampleLinks() {
    return {BytesOf("https://vantrell.example/play?kv9_r=1&kv9_i=5f2b&kv9_stv=0"),
            BytesOf("vantrell://open?kv9_os=Shop&recoveryCode=AB%20CD#end")};
}

void ReadLink(ByteView input) {
    using Game::LinkContents;
    const LinkContents link = LinkContents::ParseQueryString(TextOf(input));
    link.GetNumber(LinkContents::Referral);
    link.GetNumber(LinkContents::ShareTextVersion);
    if (link.ToString().find("{\"recoveryCode\":") == 0) std::abort();
}

const bool links = Register("links", {SampleLinks, ReadLink});

}  // namespace

}  // namespace Vantrell::Fuzz
