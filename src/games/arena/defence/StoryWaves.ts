import type { StoryWave } from '../storyRecords'
import type { DefenderEngine } from './DefenderEngine'
import type { EnemyKey } from './kinds'

/** The kind of enemy in the defence for each enemy of the story. */
const StoryDefenseEnemyKinds = new Map<string, EnemyKey>([
  ['mite_scrap', 'troll'],
  ['vazeduri_crawler', 'hacker'],
  ['hacker_drone', 'hacker'],
  ['cryon_slime', 'troll'],
  ['inflation_beast', 'inflacion'],
  ['data_serpent', 'hacker'],
  ['primordial_core', 'inflacion'],
])

const PAUSE_MS = 3000
const INTERVAL_MS = 1000

/** A mission's waves. They replace those of the game, which never end. */
export class StoryWaves {
  /** Counts from 0. After the last wave it is the number of waves. */
  private currentStoryWave = 0
  private storyWaveActive = true
  /** Since the board was empty, in ms. */
  private storyWaveTimer = 0
  private storySpawnTimer = 0
  private storySpawnIndex = 0
  private isWon = false

  constructor(private readonly storyWaves: StoryWave[]) {}

  /** Starts the game at once, without waiting for a first tower. */
  begin(game: DefenderEngine): void {
    game.isWaveActive = false
    game.enemiesToSpawn = 0
    game.hasStarted = true
    game.hasOwnWaves = this.storyWaves.length === 0
  }

  /** Called before the game's own step. Returns true once, when the mission is won. */
  step(game: DefenderEngine, ms: number): boolean {
    if (game.gameOver || game.isPaused || this.isWon || game.hasOwnWaves) return false
    const wave = this.storyWaves[this.currentStoryWave]
    if (wave && this.storyWaveActive) this.send(wave, game, ms)
    else if (wave) this.awaitNext(game, ms)
    this.isWon =
      this.currentStoryWave >= this.storyWaves.length && game.entities.enemies.length === 0
    return this.isWon
  }

  private send({ enemies = [], interval }: StoryWave, game: DefenderEngine, ms: number): void {
    const pause = interval && interval > 0 ? interval : INTERVAL_MS
    this.storySpawnTimer += ms
    while (this.storySpawnTimer >= pause) {
      this.storySpawnTimer -= pause
      const group = enemies[this.storySpawnIndex]
      if (!group) continue
      this.storySpawnIndex += 1
      for (let left = group.count ?? 1; left > 0; left--) this.spawn(group.type, game)
    }
    if (this.storySpawnIndex < enemies.length || game.entities.enemies.length > 0) return
    this.storyWaveActive = false
    this.storyWaveTimer = 0
  }

  private spawn(type = 'troll', game: DefenderEngine): void {
    const enemy = game.spawnEnemy(StoryDefenseEnemyKinds.get(type) ?? type)
    enemy.hp *= 1 + 0.2 * this.currentStoryWave
    enemy.maxHp = enemy.hp
  }

  private awaitNext(game: DefenderEngine, ms: number): void {
    this.storyWaveTimer += ms
    if (this.storyWaveTimer < PAUSE_MS) return
    this.currentStoryWave += 1
    game.wave = this.currentStoryWave + 1
    this.storySpawnIndex = 0
    this.storySpawnTimer = 0
    this.storyWaveActive = true
  }
}
