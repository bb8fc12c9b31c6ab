/*
 * Prints how much processor time pictures of three maps take, first with the gameplay camera off
 * and then with it on; it expects nothing, so it cannot fail on a slow result.
 */
#include <gtest/gtest.h>
#include <ctime>
#include <chrono>
#include "support/race/local_race.h"
#include "support/screens/test_screen.h"
#include "race/camera/gameplay_camera.h"
namespace Vantrell::Game {
TEST(Zz, Cost) {
  for (int mode : {0,1}) for (int map : {1,3,5}) {
    TestScreen<TestGame> screen(1280,720);
    auto& game = screen.Stage;
    StartLocalRace(game, map);
    game.Find("Hud")->SetActive(false);
    for (auto* r : game.Find("Race")->GetComponentsInChildren<Renderer>()) if (r->GetObject()->Name!="Sky") r->GetObject()->SetActive(false);
    if (mode==0) GameplayCamera::Get()->GetCamera()->SetEnabled(false);
    auto t=[&]{ auto c=std::clock(); screen.TakePicture(); return (std::clock()-c)/1000.0;};
    double first=t(); SkipCountdown(game); game.RunFrames(40);
    std::vector<double> v; for (int i=0;i<(mode?150:20);++i){ game.RunFrames(5); v.push_back(t()); }
    // The first sample has to be taken before sorting loses the order. In the sorted list of 150,
    // index 135 is the p90.
    double start=v[0]; std::sort(v.begin(),v.end());
    printf("mode %d map %d first %.0f start %.1f median %.1f p90 %.1f max %.1f\n",mode,map,first,start,v[v.size()/2],v[v.size()*9/10],v.back());
  }
}
}
