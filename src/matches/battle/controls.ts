/*
 * Links the buttons beside the fields with the match in both directions. Touches pass through one
 * shared ButtonGestures to the handlers of PlayerActions, which is given `send`, while match
 * events come back as button effects, messages, sounds and flashing cells. A single detail card
 * and a single drag picture serve both sides. Without `send` there are no PlayerActions, so the
 * skill and technology buttons are left with their long presses. tick() has to follow each step of
 * the match, because it refreshes the buttons and stores the level that techUpgraded compares
 * with.
 */
import { matchSkills, matchTechs, SKILL } from '../../data/matchSkills.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import type { Cell } from '../core/cell.ts';
import type { MatchEvents } from '../core/events.ts';
import type { Input, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { Side } from '../core/side.ts';
import type { BattleParts } from './battleLayout.ts';
import { ButtonGestures, type ButtonHandlers } from './buttonGestures.ts';
import { DetailCard } from './detailCard.ts';
import { cannonDetails, type Details, skillDetails, techDetails } from './details.ts';
import { DragPicture } from './dragPicture.ts';
import type { MatchField } from './matchField.ts';
import { showMessage, showMessageAt } from './messages.ts';
import { PlayerActions, SILENCED } from './playerActions.ts';
import { showRefusal } from './refusal.ts';
import { SideButtons } from './sideButtons.ts';
import { SKILL_MESSAGES } from './skillMessages.ts';

/** Both players' fields, player 1 first. */
export type Fields = readonly [MatchField, MatchField];

/** Vertical distance between the centre of a cannon and its card. */
const CARD_DISTANCE = 60;
const BOUGHT_TEXTS = { add: '炮台安装成功！', change: '炮台切换成功！' } as const;

/** All buttons beside the fields: skills, technologies and cannons for sale. The opponent's only show details. */
export class Controls
  implements Pick<MatchEvents, 'skillUsed' | 'skillSilenced' | 'techUpgraded' | 'cannonBought' | 'cannonTapped'>
{
  readonly #parts: BattleParts;
  readonly #me: Side;
  readonly #fields: Fields;
  readonly #mine: SideButtons;
  readonly #theirs: SideButtons;
  readonly #card = new DetailCard();
  readonly #dragPicture = new DragPicture();
  readonly #gestures: ButtonGestures;
  readonly #actions: PlayerActions | undefined;
  /** Levels of the opponent's 凝滞 at the last tick. */
  #slowLevels = 0;
  /**
   * Set by stop(). It blocks a player's touches, but a watcher can still open details after the
   * end.
   */
  #isOver = false;

  /** Without `send`, the match can only be watched. */
  constructor(parts: BattleParts, match: Match, me: PlayerNumber, fields: Fields, send?: (input: Input) => void) {
    this.#parts = parts;
    this.#me = match.sides[me - 1];
    this.#fields = fields;
    // Draw them above all flying things.
    this.#dragPicture.order = 1;
    this.#card.order = 2;
    parts.flights.add(this.#dragPicture);
    parts.flights.add(this.#card);
    this.#actions = send && new PlayerActions(this.#me, fields, this.#dragPicture, send);
    // The first callback lets a watcher touch buttons at any time, but a player only once match
    // time has passed 0 and until stop().
    this.#gestures = new ButtonGestures(
      () => !send || (match.time > 0 && !this.#isOver),
      () => {
        this.#card.active = false;
        // returnToButton uses the field and button that start() stored, so it must not run while
        // nothing is being dragged.
        if (this.#dragPicture.content) this.#dragPicture.returnToButton();
      },
    );

    const { meSkills, meTechs, meAssistRack, otherSkills, otherTechs, otherAssistRack } = parts;
    this.#mine = new SideButtons(this.#me, meSkills.items, meTechs.items, meAssistRack.items);
    this.#theirs = new SideButtons(this.#me.other, otherSkills.items, otherTechs.items, otherAssistRack.items);
    this.#connectButtons(this.#mine, parts.meNode, this.#actions);
    this.#connectButtons(this.#theirs, parts.otherNode);
    for (const what of ['add', 'change'] as const) {
      const button = parts[`${what}Btn`];
      if (this.#actions) this.#gestures.connect(button, this.#actions.cannonHandlers(what, button));
    }
    this.#connectToggle(this.#mine, parts.meToggle, parts.meAssists);
    // The opponent's skills give way to the helpers; the player's own skills stay visible beside
    // theirs.
    this.#connectToggle(this.#theirs, parts.otherToggle, parts.otherAssists, otherSkills);
  }

  /**
   * A long press on any button shows its details at the height of `half`, the part of the screen that the buttons
   * belong to. `actions` handles taps and drags on the player's own buttons.
   */
  #connectButtons({ side, skills, techs, helpers }: SideButtons, half: Node, actions?: PlayerActions): void {
    const connect = (button: Node, picture: string, details: () => Details, handlers?: ButtonHandlers) =>
      this.#gestures.connect(button, {
        ...handlers,
        // The details are built when the press happens, not when the button is connected, so the
        // card shows the levels and prices of that moment.
        longPressed: () => {
          const { title, text } = details();
          this.#card.show(picture, title, text);
          this.#card.openAt(half.y);
        },
      });
    const connectTech = (button: Node, id: number, handlers?: ButtonHandlers) => {
      // An id of 0 marks an empty slot, whose button gets no touch handlers here.
      if (id) connect(button, `match/tech/${id}`, () => techDetails(side, id), handlers);
    };
    side.skills.slots.forEach((id, slot) => {
      const button = skills[slot];
      connect(button, `match/skill/${id}`, () => skillDetails(side, id), actions?.skillHandlers(id, button));
    });
    // techHandlers also runs for an empty slot, as its result is an argument; connectTech then
    // drops it.
    for (const [slot, id] of side.techs.slots.entries())
      connectTech(techs[slot], id, actions?.techHandlers(id, techs[slot]));
    // Helpers get no handlers of their own, so even the player's can't be tapped or dragged.
    for (const [slot, id] of side.techs.helpers.entries()) connectTech(helpers[slot], id);
  }

  /** Lets the toggle show and hide the helper technologies. `below` is hidden while they are visible. */
  #connectToggle({ side }: SideButtons, toggle: Button, helpers: Node, below?: Node): void {
    if (!side.techs.helpers.some((id) => id > 0)) toggle.active = false;
    toggle.tapped = () => {
      // Flipped first, since the text and `below` are derived from the new state.
      helpers.active = !helpers.active;
      stopTweens(helpers);
      helpers.scale = 0.9;
      tween(helpers).to(0.15, { scale: 1 }, 'backOut').start();
      toggle.text = helpers.active ? '隐藏助战' : '显示助战';
      if (below) below.active = !helpers.active;
    };
  }

  /** Called once per tick, after the match was stepped. */
  tick(): void {
    const { addBtn, changeBtn } = this.#parts;
    const { silver, addPrice, changePrice, skills } = this.#me;
    this.#mine.update();
    this.#theirs.update();
    addBtn.show(addPrice, silver >= addPrice);
    changeBtn.show(changePrice, silver >= changePrice);
    // techUpgraded needs the level from before an upgrade: with 1 stored here and 2 at the event,
    // the player is told that cooldowns became longer.
    this.#slowLevels = skills.slowLevels;

    this.#actions?.tick();
    this.#gestures.tick();
    // Runs even if the finger rests, because the picture approaches its goal a bit per tick.
    if (this.#gestures.dragTouch) this.#dragPicture.follow(this.#gestures.dragTouch);
  }

  /** Disables the controls at the end of the match. */
  stop(): void {
    // Set before the cancel, which puts a held drag back and closes its details.
    this.#isOver = true;
    this.#gestures.cancel();
  }

  /* MatchEvents */

  #buttonsOf(side: Side): SideButtons {
    return side === this.#me ? this.#mine : this.#theirs;
  }

  skillUsed(side: Side, skill: number, value: number): void {
    this.#buttonsOf(side).showSkillUsed(skill);
    if (side === this.#me) GameAudio?.playEff('pvp_skill');
    // The wording depends on who is affected, not on who acted: if the opponent uses a skill with
    // target 'other', `target` is this player and the 'mine' text is chosen.
    const target = matchSkills[skill].target === 'other' ? side.other : side;
    const text = SKILL_MESSAGES[skill]?.[target === this.#me ? 'mine' : 'theirs'];
    if (text && side === this.#me) showMessageAt(this.#mine.skillButton(skill), text(value));
    else if (text) showMessage(text(value));
    // For this skill, `value` is the index of the affected cell in the target's grid.
    if (skill === SKILL.tamper) this.#fields[target.player - 1].flash(target.grid.cells[value]);
  }

  skillSilenced(side: Side): void {
    // The event names no skill, so the refusal is shown at the second skill button.
    if (side === this.#me) showRefusal(SILENCED, this.#mine.skills[1]);
  }

  /**
   * The opponent's upgrades are announced only if they raised the player's slowLevels; the button
   * effect appears for both sides.
   */
  techUpgraded(side: Side, tech: number, linked: boolean): void {
    this.#buttonsOf(side).showUpgrade(tech);
    if (side === this.#me) {
      showMessageAt(this.#mine.techButton(tech), linked ? '合纵关联科技升级成功' : `${matchTechs[tech].name}升级成功`);
      GameAudio?.playEff('giftOut');
    } else if (this.#me.skills.slowLevels > this.#slowLevels) showMessage('对方升级了凝滞，我方技能CD延长');
  }

  cannonBought(side: Side, what: 'add' | 'change', cell: Cell): void {
    // Both players' purchases flash on the buyer's field, but the message and sound are for this
    // player's own.
    this.#fields[side.player - 1].flash(cell);
    if (side !== this.#me) return;
    showMessage(BOUGHT_TEXTS[what]);
    GameAudio?.playEff('movePut');
  }

  /** Shows the details of a cannon on either field. */
  cannonTapped({ cannon, px, py }: Cell): void {
    if (!cannon || (this.#actions && this.#isOver)) return;
    const field = this.#fields[cannon.side.player - 1];
    // The card lies in the flights layer, so the cell's position goes from field units through
    // world coordinates into that layer.
    const { y } = this.#parts.flights.fromWorld(field.toWorld({ x: px, y: py }));
    const { title, text } = cannonDetails(cannon);
    this.#card.showCannon(cannon.id, title, text);
    // Measured after showCannon has filled the card. With a height of 200, the offset is 160: a
    // cannon at y 120 gets its card at -40, one at -120 gets it at 40.
    const aside = this.#card.height / 2 + CARD_DISTANCE;
    this.#card.openAt(y > 0 ? y - aside : y + aside);
  }
}
