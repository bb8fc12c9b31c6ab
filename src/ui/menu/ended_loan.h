// Animals are on loan for a week. When the chosen one goes home, while the menu stands open or since the last visit,
// the player hears of it before the next race.
#pragma once

namespace Vantrell::Game {

bool HasChosenLoanEnded();
void TellOfEndedLoan();  // the first animal takes its place

}  // namespace Vantrell::Game
